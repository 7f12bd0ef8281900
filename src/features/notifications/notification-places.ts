import type { Resource } from '@app/feature/bound-rows';
import { fieldsOf, type SeveralFields } from '@app/feature/code-row';
import { type Age, DeviceResources, type Listed, type Table } from '@app/feature/device-resources';
import { changedFields } from '@app/forms/changed-fields';
import { NotSavedError } from '@core/link/errors';
import type { QuarvDevice } from '@core/model/quarv-device';
import { concat, defer, map, type Observable, of, switchMap, throwError } from 'rxjs';

/** Other phones have filled all places meanwhile. */
export class NoPlaceError extends NotSavedError {}

/** How a device keeps its notifications of a kind. Without the recipient nothing can be said; without another row the rest can. */
export interface NotificationTable<N> extends Table<N> {
  /** Without one the place is free. Its row comes last: a notification counts only once the device has all of it. */
  readonly recipient: keyof N & string;
  /** What it is about. People know a notification by that and its recipient. */
  readonly title: keyof N & string;
  /** What frees a place; the rest may stay in it. */
  readonly deleted: Partial<N>;
}

/** For the word of a condition: the device would take an unknown one for none. */
export const onceTold = <R>(word: SeveralFields<R>): SeveralFields<R> => ({
  ...word,
  write: (record, held) =>
    word.fields.every((field) => record[field] === null) ? undefined : word.write?.(record, held),
});

/**
 * The places that a device has for notifications. Several phones may edit them at once, so that a save looks first what a place
 * holds by then.
 */
export class NotificationPlaces<N extends Resource> {
  private readonly whole: DeviceResources<N>;
  private readonly recipients: DeviceResources<N>;
  private readonly rests: DeviceResources<N>;
  private readonly heads: DeviceResources<N>;

  constructor(
    device: QuarvDevice,
    private readonly table: NotificationTable<N>,
  ) {
    const { recipient, title, rows } = table;
    const empty = Object.fromEntries(Object.keys(table.empty).map((field) => [field, null])) as unknown as N;
    const only = (isWanted: (field: string) => boolean) =>
      new DeviceResources(device, { ...table, empty, rows: rows.filter((row) => fieldsOf(row).some(isWanted)) });
    this.whole = new DeviceResources(device, { ...table, empty });
    this.recipients = only((field) => field === recipient);
    this.rests = only((field) => field !== recipient);
    this.heads = only((field) => field === recipient || field === title);
  }

  installed(): Observable<readonly Listed<N>[]> {
    return this.whole.installed();
  }

  /** What was left behind in a free place is nothing to anybody. */
  read({ resourceIndex }: Resource, age?: Age): Observable<N> {
    return this.recipients
      .read({ resourceIndex } as Listed<N>, 'all', age)
      .pipe(switchMap((one) => (this.isFree(one) ? of(this.free(one)) : this.rests.read(one, 'all', age))));
  }

  /** Brings what has changed into the device, and emits what the places hold then: a new one may have got another than it was to have. */
  save(before: readonly N[], after: readonly N[]): Observable<N> {
    const changed = after
      .map((wanted, i) => ({ wanted, known: before[i]! }))
      .filter(({ wanted, known }) => !isEqual(wanted, known));
    const free = after.filter((one) => this.isFree(one)).map(({ resourceIndex }) => resourceIndex);
    return concat(
      // These make room for the others.
      ...changed.filter(({ wanted }) => this.isFree(wanted)).map(({ known }) => this.delete(known)),
      ...changed
        .filter(({ wanted }) => !this.isFree(wanted))
        .map(({ wanted, known }) => this.change(known, wanted, free)),
    );
  }

  private delete(known: N): Observable<N> {
    return this.headNow(known).pipe(
      switchMap((now) => {
        if (!this.isOneOf([known], now)) return this.read(known, 'now');
        return this.whole.write(known, this.table.deleted).pipe(map(() => this.free(known)));
      }),
    );
  }

  /** A notification that another phone has deleted or replaced meanwhile is saved as a new one. */
  private change(known: N, wanted: N, free: readonly number[]): Observable<N> {
    const add = defer(() => this.add(wanted, [wanted.resourceIndex, ...free]));
    if (this.isFree(known)) return add;
    return this.headNow(wanted).pipe(
      switchMap((now) => {
        // A save that was begun before may have brought a part of it.
        if (!this.isOneOf([known, wanted], now)) return add;
        return this.whole.write(wanted, changedFields(known, wanted)).pipe(map(() => wanted));
      }),
    );
  }

  /** Takes the first place that is free by now, unless it is there already since a save whose answer was lost. */
  private add(wanted: N, [resourceIndex, ...others]: readonly number[]): Observable<N> {
    if (resourceIndex === undefined) return throwError(() => new NoPlaceError());
    const placed = { ...wanted, resourceIndex };
    // Of one that isn't wholly known a part would be lost.
    if (Object.values(wanted).includes(null)) return throwError(() => new NotSavedError());
    // What was left behind too: only what differs is written.
    return this.whole.read({ resourceIndex } as Listed<N>, 'all', 'now').pipe(
      switchMap((now) => {
        const isUntold = (field: string) => now[field as keyof N] === null;
        if (this.isFree(now)) {
          const needed = Object.entries(placed).filter(
            ([field, value]) => !isUntold(field) || value !== this.table.empty[field as keyof N],
          );
          return this.whole.write(placed, Object.fromEntries(needed) as Partial<N>).pipe(map(() => placed));
        }
        const isThere = Object.keys(changedFields(now, placed)).every(isUntold);
        return isThere ? of(placed) : this.add(wanted, others);
      }),
    );
  }

  private headNow({ resourceIndex }: Resource): Observable<N> {
    return this.heads.read({ resourceIndex } as Listed<N>, 'all', 'now');
  }

  private isFree(one: N): boolean {
    return !one[this.table.recipient];
  }

  private free({ resourceIndex }: Resource): N {
    return { ...this.table.empty, resourceIndex };
  }

  private isOneOf(known: readonly N[], now: N): boolean {
    const { recipient, title } = this.table;
    return [recipient, title].every((field) => known.some((one) => one[field] === now[field]));
  }
}

export const isEqual = <N extends object>(one: N, other: N): boolean => !Object.keys(changedFields(one, other)).length;
