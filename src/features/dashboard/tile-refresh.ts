import type { WritableSignal } from '@angular/core';
import type { Resource, TileContext, TileSource } from '@app/feature/tile-kind';
import { CONSTANTS } from '@core/model/constants';
import {
  catchError,
  concat,
  defer,
  EMPTY,
  ignoreElements,
  merge,
  type Observable,
  retry,
  Subject,
  Subscription,
  switchMap,
  tap,
  timeout,
  timer,
} from 'rxjs';
import { TileData } from './tile-data';
import { addTileItem, type BoardItems, installedItems, isHidden } from './tile-items';

/** A source on the board, and the tile whose items choose what is read from it. */
export interface TileReading {
  readonly name: string;
  readonly source: TileSource<unknown>;
}

/** After this time what has not answered is asked again, and broken live values are taken up again. */
const AGAIN = 5000;

const inTime = <T>() => timeout<T, Observable<never>>({ first: CONSTANTS.TIMEOUT_DELAY });

/**
 * Reads what the tiles show and keeps it up to date. A pass reads every source on the board once, however many tiles show it,
 * in four groups one after the other. Live values go on until the source has been read again.
 */
export class TileRefresh {
  private readonly data = new Map<TileSource<unknown>, TileData>();
  private readonly passes = new Subject<readonly TileReading[]>();
  private readonly running: Subscription;

  constructor(
    private readonly context: () => TileContext,
    private readonly items: WritableSignal<BoardItems>,
  ) {
    this.running = this.passes.pipe(switchMap((readings) => this.pass(readings))).subscribe();
  }

  /** Starts a pass in place of the running one. What is no longer on the board is no longer followed. */
  start(readings: readonly TileReading[]): void {
    const sources = new Map(readings.map((reading) => [reading.source, reading]));
    for (const [source, { live }] of this.data) if (!sources.has(source)) live.unsubscribe();
    this.passes.next([...sources.values()]);
  }

  end(): void {
    this.running.unsubscribe();
    for (const { live } of this.data.values()) live.unsubscribe();
  }

  of(source: TileSource<unknown>): TileData {
    const data = this.data.get(source) ?? new TileData();
    this.data.set(source, data);
    return data;
  }

  /** A details page has read a record anew. */
  handBack(source: TileSource<unknown>, index: number, record: unknown): void {
    this.of(source).place(index, record);
  }

  private pass(readings: readonly TileReading[]): Observable<never> {
    const groups = [1, 2, 3, 4].map((group) =>
      merge(...readings.filter(({ source }) => source.group === group).map((reading) => this.read(reading))),
    );
    const again = defer(() => {
      const unanswered = readings.filter(({ source }) => this.of(source).unanswered().length);
      return unanswered.length ? timer(AGAIN).pipe(switchMap(() => this.pass(unanswered))) : EMPTY;
    });
    return concat(...groups, again);
  }

  private read({ name, source }: TileReading): Observable<never> {
    const data = this.of(source);
    const unanswered: string[] = [];
    const failed = (error: unknown, resource?: Resource) => {
      console.warn(`tile ${name} not read`, resource, error);
      unanswered.push(resource?.name ?? '');
      if (resource) data.drop(resource.index);
      return EMPTY;
    };
    const read = (resource: Resource) =>
      defer(() => source.read(resource, false, this.context())).pipe(
        inTime(),
        tap((record) => this.take(name, source, resource, record)),
        catchError((error: unknown) => failed(error, resource)),
      );
    const finished = defer(() => {
      data.unanswered.set(unanswered);
      data.loaded.set(true);
      this.follow(source);
      return EMPTY;
    });
    return concat(
      defer(() => source.list(this.context())).pipe(
        inTime(),
        switchMap((resources) => merge(...this.wanted(name, resources, data).map(read))),
        catchError((error: unknown) => failed(error)),
      ),
      finished,
    ).pipe(ignoreElements());
  }

  /** Leaves out what the user has hidden. What is found for the first time is read once. */
  private wanted(name: string, resources: readonly Resource[], data: TileData): Resource[] {
    const indexes = resources.map(({ index }) => index);
    // An empty list may come from a device that has just been started: the user's choices are not lost to it.
    if (indexes.length) this.items.update((all) => ({ ...all, [name]: installedItems(all[name], indexes) }));
    const wanted = resources.filter(({ index }) => !isHidden(this.items()[name], index));
    data.keep(wanted.map(({ index }) => index));
    return wanted;
  }

  private take(name: string, source: TileSource<unknown>, resource: Resource, record: unknown): void {
    const { index } = resource;
    const item = source.item?.(record, resource);
    if (item) this.items.update((all) => ({ ...all, [name]: addTileItem(all[name], { index, ...item }) }));
    if (!isHidden(this.items()[name], index)) this.of(source).place(index, record);
  }

  private follow(source: TileSource<unknown>): void {
    const data = this.of(source);
    data.live.unsubscribe();
    data.live = defer(() => source.live?.(data.records(), this.context()) ?? EMPTY)
      .pipe(tap({ error: (error: unknown) => console.warn('tile not followed', error) }), retry({ delay: AGAIN }))
      .subscribe(({ index, change }) => data.change(index, change));
  }
}
