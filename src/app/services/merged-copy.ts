/** A value, and the number of the change that made it: of two, the one with the higher number is newer. */
interface Change {
  readonly value?: unknown;
  readonly at: number;
}
type Entry = Readonly<Record<string, Change>>;
/** What the phones of an account share: entries by their names, each with its fields. */
export type Copy = Readonly<Record<string, Entry>>;
/** The same as a phone works with it. */
export type Content = Readonly<Record<string, Readonly<Record<string, unknown>>>>;

/** All that is left of an entry which somebody has removed. */
const REMOVED = 'isRemoved';
/** The app notes these down by itself, and the account needn't hear of it at once. */
const NOTES = ['lastSyncTimestamp', 'apiQuarvDevice'];

/**
 * Brings together what a phone and the account have made of what both had. `known` is the last result on this phone: what differs
 * from it was changed here, and gets a number above all others. What the account has lost, because another phone has overwritten
 * it, is still known here with its number.
 */
export function merged(known: Copy, theirs: Copy, own: Content): Copy {
  const changes = [known, theirs].flatMap((copy) => Object.values(copy)).flatMap((entry) => Object.values(entry));
  const next = 1 + changes.reduce((last, { at }) => Math.max(last, at), 0);
  return combine([theirs, known, own], (name) => {
    const [there, before] = [theirs[name], known[name]];
    const here = own[name] ?? removed(before);
    // Where both have a new entry, the account's fields hold: this phone's are often those of a new record.
    const at = before ? next : 0;
    const entry = combine([there ?? {}, before ?? {}, here ?? {}], (field) => {
      const latest = newer(there?.[field], before?.[field]);
      const value = here?.[field];
      const isChanged = here && !isSame(value, before?.[field]?.value) && !isSame(value, latest?.value);
      return isChanged && at > (latest?.at ?? -1) ? { value, at } : latest;
    });
    return entry[REMOVED]?.value ? { [REMOVED]: entry[REMOVED] } : entry;
  });
}

const newer = (there?: Change, before?: Change) => (there && there.at >= (before?.at ?? 0) ? there : before);

/** What this phone has made of an entry that it doesn't have any more. */
const removed = (known?: Entry): Content[string] | undefined =>
  known && !known[REMOVED]?.value ? { ...valuesOf(known), [REMOVED]: true } : undefined;

const valuesOf = (entry: Entry): Content[string] =>
  Object.fromEntries(Object.entries(entry).map(([field, { value }]) => [field, value]));

/** What there is, in the order of the copy. */
export const contentOf = (copy: Copy): Content =>
  Object.fromEntries(
    Object.entries(copy).flatMap(([name, entry]) => (entry[REMOVED]?.value ? [] : [[name, valuesOf(entry)]])),
  );

export const isSameContent = (one: Copy, other: Copy): boolean => isSame(contentOf(one), contentOf(other));

/** The numbers of all changes, which travel beside the content. */
export type Numbers = Readonly<Record<string, Readonly<Record<string, number>>>>;
export const numbersOf = (copy: Copy): Numbers =>
  combine([copy], (name) => combine([copy[name]!], (field) => copy[name]![field]!.at || undefined));

/** An older copy of the app leaves the numbers as they were: what it has changed is taken, and what it has removed is gone. */
export const asCopy = (content: Content, numbers: Numbers = {}): Copy =>
  combine([content, numbers], (name) => {
    const fields = content[name] ?? { [REMOVED]: true };
    const at = numbers[name] ?? {};
    return combine([fields, content[name] ? at : {}], (field) => ({ value: fields[field], at: at[field] ?? 0 }));
  });

/** Whatever the order of the fields, and without notes. */
export const isSame = (one: unknown, other: unknown): boolean => one === other || ordered(one) === ordered(other);

const ordered = (value: unknown): string | undefined =>
  JSON.stringify(value, (key, part: unknown) => {
    if (NOTES.includes(key)) return undefined;
    if (typeof part !== 'object' || part === null || Array.isArray(part)) return part;
    return Object.fromEntries(Object.entries(part).sort(([one], [other]) => (one < other ? -1 : 1)));
  });

/** Makes a record of all keys that any of these has, in their order. */
function combine<T>(records: readonly object[], make: (key: string) => T | undefined): Record<string, T> {
  const keys = [...new Set(records.flatMap((record) => Object.keys(record)))];
  return Object.fromEntries(keys.flatMap((key) => [make(key)].flatMap((made) => (made ? [[key, made]] : []))));
}
