import { isEqual } from '@app/forms/changed-fields';
import { isList, type List, mergedList } from '@app/forms/merged-list';
import { ChangedElsewhereError } from '@core/link/errors';
import { defer, map, type Observable, of, switchMap, timer } from 'rxjs';
import type { Resource } from './bound-rows';
import type { Listed, Resources } from './device-resources';

/** Milliseconds after which most saves of another phone are over. */
export const SETTLING = 2000;

/**
 * The changes of a record, with what others have made of the same lists since it was read: the device gets each list as a whole. Where both
 * can't be kept it fails, and when people try again, their own changes count.
 */
export function withOthers<R extends Resource>(
  resources: Resources<R>,
  record: R,
  changes: Partial<R>,
): Observable<Partial<R>> {
  const lists = (Object.keys(changes) as (keyof R)[]).filter(
    (field) => isList(changes[field]) || isList(record[field]),
  );
  if (!resources.fitted || !lists.length) return of(changes);
  const read = defer(() => resources.read({ resourceIndex: record.resourceIndex } as Listed<R>, 'all', 'now'));
  const isAsRead = (now: R) => lists.every((field) => isEqual(now[field], record[field]));
  let isTold = false;
  const merge = read.pipe(
    // Another phone may just be saving it.
    switchMap((now) => (isAsRead(now) ? of(now) : timer(SETTLING).pipe(switchMap(() => read)))),
    map((now) => {
      if (isAsRead(now)) return changes;
      const merged = lists.map((field) => {
        const [before, theirs, own] = [record, now, changes].map((one) => one[field] as List | null);
        return [field, before && theirs && own && mergedList(before, theirs, own)] as const;
      });
      const isWhole = merged.every(([, list]) => list);
      const fitted = isWhole && resources.fitted?.({ ...now, ...changes, ...Object.fromEntries(merged) }, record);
      isTold = !fitted;
      if (!fitted) throw new ChangedElsewhereError();
      return { ...changes, ...Object.fromEntries(lists.map((field) => [field, fitted[field]])) };
    }),
  );
  return defer(() => (isTold ? of(changes) : merge));
}
