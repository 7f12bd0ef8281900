/*
 * Finds what a save must send by comparing an edited copy of the logbook with the stored one, and
 * puts what has been saved, or a category's new id, back into a logbook. The functions change
 * nothing in place: they return new objects or the very one they were given. That matters to the
 * comparison, which takes the same array or record for unchanged without looking inside.
 */
import { isExample, type LogbookCategory, type LogbookEvent } from './logbook-model';

/** The categories that the user has made, and their entries. */
export interface Logbook {
  readonly Categories: readonly LogbookCategory[];
  readonly Events: readonly LogbookEvent[];
}

export const EMPTY_LOGBOOK: Logbook = { Categories: [], Events: [] };

interface Difference<T> {
  readonly changed: readonly T[];
  readonly removed: readonly T[];
}

/** What has to be saved. Entries go with their category, and examples never count. */
export function changesOf(stored: Logbook, copy: Logbook) {
  const categories = difference(stored.Categories, copy.Categories, ({ SourceID }) => SourceID);
  const events = difference(stored.Events, copy.Events, ({ ID }) => ID);
  // Entries of a removed category are left out below, so that they aren't deleted one by one as
  // well.
  const isGone = ({ SourceID }: LogbookEvent) => categories.removed.some((category) => category.SourceID === SourceID);
  return {
    categories,
    events: {
      changed: events.changed.filter(({ SourceID }) => !isExample(SourceID)),
      removed: events.removed.filter((event) => !isGone(event)),
    },
  };
}

function difference<T>(stored: readonly T[], copy: readonly T[], idOf: (record: T) => number): Difference<T> {
  if (stored === copy) return { changed: [], removed: [] };
  const before = new Map(stored.map((record) => [idOf(record), record]));
  const now = new Set(copy.map(idOf));
  const isChanged = (record: T) => {
    const old = before.get(idOf(record));
    // A new record has no old one, and undefined differs from its JSON, so it counts as changed.
    // The order of keys counts too.
    return old !== record && JSON.stringify(old) !== JSON.stringify(record);
  };
  return {
    changed: copy.filter((record) => !isExample(idOf(record)) && isChanged(record)),
    removed: stored.filter((record) => !now.has(idOf(record))),
  };
}

/** With these records in place of those with the same ids, or after them. */
export function withRecords<T>(records: readonly T[], saved: readonly T[], idOf: (record: T) => number): readonly T[] {
  const byId = new Map(saved.map((record) => [idOf(record), record]));
  const kept = records.map((record) => {
    const now = byId.get(idOf(record)) ?? record;
    // What remains in the map afterwards is new and goes to the end: records 1 and 2 with saved 2
    // and 3 give 1, the saved 2, 3.
    byId.delete(idOf(record));
    return now;
  });
  return [...kept, ...byId.values()];
}

/** The cloud has given a new category its id. */
export function withCategoryId(logbook: Logbook, before: number, SourceID: number): Logbook {
  if (before === SourceID) return logbook;
  // Entries name their category by the same field, so both lists have to be renumbered together or
  // the entries would lose their category.
  const renumbered = <T extends { readonly SourceID: number }>(records: readonly T[]) =>
    records.map((record) => (record.SourceID === before ? { ...record, SourceID } : record));
  return { Categories: renumbered(logbook.Categories), Events: renumbered(logbook.Events) };
}
