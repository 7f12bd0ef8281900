import { isEqual } from '@app/forms/changed-fields';
import { isList, type List, mergedList } from '@app/forms/merged-list';
import { ChangedElsewhereError } from '@core/link/errors';
import { defer, map, type Observable, of, switchMap, timer } from 'rxjs';
import type { Resource } from './bound-rows';
import type { Extent, Listed, Resources } from './device-resources';

/** Milliseconds after which most saves of another phone are over. */
export const SETTLING = 2000;

/**
 * The changes of a record, with what others have made of the same list since it was read: the device gets it as a whole. Where both
 * can't be kept it fails, and when people try again, their own changes count.
 */
export function withOthers<R extends Resource>(
  resources: Resources<R>,
  record: R,
  changes: Partial<R>,
): Observable<Partial<R>> {
  const field = (Object.keys(changes) as (keyof R & string)[]).find(
    (one) => isList(changes[one]) || isList(record[one]),
  );
  if (!resources.fitted || !field) return of(changes);
  const [before, own] = [record, changes].map((one) => one[field] as List);
  const read = (extent: Extent) => resources.read(record as Listed<R>, extent, 'now');
  // It is the own one after a save whose answer was lost.
  const isFree = (now: R) => [before, own].some((list) => isEqual(now[field], list));
  let isTold = false;
  // People wait: as a rule nothing else has to be asked for.
  const merge = read([field]).pipe(
    // Another phone may just be saving it. Only of all together the device has to tell each entry.
    switchMap((now) => (isFree(now) ? of(now) : timer(SETTLING).pipe(switchMap(() => read('all'))))),
    map((now) => {
      if (isFree(now)) return changes;
      const theirs = now[field] as List | null;
      const list = theirs && mergedList(before!, theirs, own!);
      const fitted = list && resources.fitted?.({ ...now, ...changes, [field]: list }, record);
      isTold = !fitted;
      if (!fitted) throw new ChangedElsewhereError();
      return { ...changes, [field]: fitted[field] };
    }),
  );
  return defer(() => (isTold ? of(changes) : merge));
}
