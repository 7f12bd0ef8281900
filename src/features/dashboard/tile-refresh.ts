import type { WritableSignal } from '@angular/core';
import type { Resource, TileContext, TileSource } from '@app/feature/tile-kind';
import { CONSTANTS } from '@core/model/constants';
import {
  catchError,
  concat,
  debounceTime,
  defer,
  EMPTY,
  merge,
  type Observable,
  of,
  retry,
  share,
  startWith,
  Subject,
  switchMap,
  take,
  tap,
  timeout,
  timer,
} from 'rxjs';
import { TileData } from './tile-data';
import { addTileItem, type BoardItems, installedItems, isHidden } from './tile-items';

/** A source on the board, and the tile whose items choose what is read from it. */
export interface TileReading {
  readonly name: string;
  readonly source: TileSource<object>;
  /** Reads only what has not answered before. */
  readonly isAgain?: boolean;
}

/** When nothing has arrived for so long, a group no longer holds up the next one, and what is missing is named. */
const PATIENCE = 15000;
/** After this time what has not answered is asked again, and broken live values are taken up again. */
const AGAIN = 5000;

/**
 * Reads what the tiles show and keeps it up to date. A pass reads every source on the board once, however many tiles show it,
 * in four groups one after the other. Each record is followed from its reading to the next one.
 */
export class TileRefresh {
  private readonly data = new Map<TileSource<object>, TileData>();
  private readonly passes = new Subject<readonly TileReading[]>();
  private readonly running = this.passes.pipe(switchMap((readings) => this.pass(readings))).subscribe();

  constructor(
    private readonly context: () => TileContext,
    private readonly items: WritableSignal<BoardItems>,
  ) {}

  /** Starts a pass in place of the running one. What is no longer on the board is no longer followed. */
  start(readings: readonly TileReading[]): void {
    const sources = new Map(readings.map((reading) => [reading.source, reading]));
    for (const [source, data] of this.data) if (!sources.has(source)) data.endLive();
    this.passes.next([...sources.values()]);
  }

  end(): void {
    this.running.unsubscribe();
    for (const data of this.data.values()) data.endLive();
  }

  of(source: TileSource<object>): TileData {
    const data = this.data.get(source) ?? new TileData();
    this.data.set(source, data);
    return data;
  }

  private pass(readings: readonly TileReading[]): Observable<unknown> {
    const groups = [4, 3, 2, 1].reduce<Observable<unknown>>((later, number) => {
      const group = readings.filter(({ source }) => source.group === number);
      return this.readGroup(group, later);
    }, EMPTY);
    const again = defer(() => {
      const unanswered = readings.filter(({ source }) => this.of(source).unanswered().length);
      if (!unanswered.length) return EMPTY;
      return timer(AGAIN).pipe(switchMap(() => this.pass(unanswered.map((one) => ({ ...one, isAgain: true })))));
    });
    return concat(groups, again);
  }

  /** Reads the later groups after this one, but doesn't wait for what stays silent. */
  private readGroup(group: readonly TileReading[], later: Observable<unknown>): Observable<unknown> {
    const reading = merge(...group.map((one) => this.read(one))).pipe(share({ resetOnComplete: false }));
    const readOrSilent = reading.pipe(startWith(undefined), debounceTime(PATIENCE), take(1));
    const next = defer(() => {
      for (const { source } of group) this.of(source).isDue.set(true);
      return later;
    });
    return merge(reading, concat(readOrSilent, next));
  }

  /** Emits with each record. */
  private read(reading: TileReading): Observable<unknown> {
    const { name, source } = reading;
    const inTime = <T>(answer: () => Observable<T>, resource?: Resource) =>
      defer(answer).pipe(
        timeout({ first: CONSTANTS.TIMEOUT_DELAY }),
        catchError((error: unknown) => {
          console.warn(`tile ${name} not read`, resource, error);
          if (resource) this.of(source).drop(resource.index);
          return EMPTY;
        }),
      );
    const read = (resource: Resource) =>
      inTime(() => {
        const isNew = !this.items()[name]?.[resource.index];
        const record = source.read({ ...resource, isNew }, this.context());
        return record.pipe(tap((record) => this.take(reading, resource, record)));
      }, resource);
    return inTime(() => source.list?.(this.context()) ?? of([{ index: 0 }])).pipe(
      switchMap((resources) => merge(...this.wanted(reading, resources).map(read))),
    );
  }

  /** Leaves out what the user has hidden. What is found for the first time is read once. */
  private wanted({ name, source, isAgain }: TileReading, resources: readonly Resource[]): Resource[] {
    const indexes = resources.map(({ index }) => index);
    // An empty list may come from a device that has just been started: the user's choices are not lost to it.
    if (indexes.length) this.items.update((all) => ({ ...all, [name]: installedItems(all[name], indexes) }));
    const wanted = resources.filter(({ index }) => !isHidden(this.items()[name], index));
    const data = this.of(source);
    data.want(wanted);
    // What has fallen silent is left to its live values: what was last read of it would look current.
    const isLeft = (index: number) => data.latest.has(index) && (isAgain || !data.records().has(index));
    return wanted.filter(({ index }) => !isLeft(index));
  }

  private take({ name, source }: TileReading, resource: Resource, record: object): void {
    const { index } = resource;
    const data = this.of(source);
    const item = source.item?.(record, resource);
    if (item) this.items.update((all) => ({ ...all, [name]: addTileItem(all[name], { index, ...item }) }));
    if (isHidden(this.items()[name], index)) return data.leaveOut(index);
    data.place(index, record);
    const live = defer(() => source.live?.(index, () => data.latest.get(index)!, this.context()) ?? EMPTY).pipe(
      timeout({ each: CONSTANTS.TIMEOUT_DELAY }),
      tap({
        error: (error: unknown) => {
          console.warn(`tile ${name} not followed`, resource, error);
          data.hide(index);
        },
      }),
      retry({ delay: AGAIN }),
    );
    data.follow(index, live);
  }
}
