import type { Signal, Type } from '@angular/core';
import type { MaxAge } from '@core/link/quarv-device-provider';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { Observable } from 'rxjs';

/** The name of a page in a feature's `pages.ts`. */
export type PageName = string;

/** A kind of tile on the board. Each feature offers its own. */
export interface TileKind {
  /** Stored with the board. */
  name: string;
  /** The key of its title among those of the tiles. */
  title: string;
  /** How this device shows the tile; nothing when it has none. */
  offer(device: QuarvDevice): TileOffer | undefined;
  /** Runs when the board holds the tile. Kinds that load the same source share what it reads. */
  load(): Promise<{
    view: Type<unknown>;
    source?: TileSource<unknown>;
    manualMode?(device: QuarvDevice): TileManuMode;
  }>;
}

export interface TileOffer {
  /** The place among the tiles that the device's family can show, counted from 0. */
  order: number;
  /** The sizes that the tile can take, in columns and rows; it starts with the first ones. */
  cols: readonly number[];
  rows: readonly number[];
  /** The place on the board of a new device; without it the tile is not on it. */
  position?: number;
  /** The page of all items, and the page of one. What doesn't exist yet isn't offered. */
  overview?: PageName;
  details?: PageName;
  /** Further inputs of the details page. */
  options?: object;
  /** What the tile's view shows on this device. */
  paras?: object;
}

/** The inputs that the board sets on a tile's view. A view declares those that it uses. */
export interface TileInputs<R> {
  /** What the user wants to see, in the order of the resources, and always up to date. */
  records: readonly R[];
  size: readonly [columns: number, rows: number];
  paras?: object;
  manualMode?: TileManuMode;
  /**
   * Opens the details page with these inputs. The board adds `callback`, by which the page hands back each record that it has
   * read: `callback(index, record)`.
   */
  open: (parameters: object) => void;
}

export interface TileContext {
  device: QuarvDevice;
  /** The names of the tiles on the board. */
  tiles: ReadonlySet<string>;
  /** The text of a key, in the user's language. */
  text(key: string): string;
}

/** One thing that a tile can show: a sensor, a socket. A tile that shows a single record has one with the index 0. */
export interface Resource {
  index: number;
  name?: string;
}

/** Where a tile's records come from. */
export interface TileSource<R> {
  /** Sources are read in four groups, one after the other. */
  group: 1 | 2 | 3 | 4;
  list(context: TileContext): Observable<Resource[]>;
  read(resource: Resource, maxAge: MaxAge, context: TileContext): Observable<R>;
  /** What the user chooses from when hiding items. */
  item?(record: R, resource: Resource): { name: string; subName?: string; visible: boolean; category?: string };
  /** For a tile whose records can be shown in groups: the group of a record, and its place among the groups. */
  category?(record: R): { order: number; title: string };
  /** Emits what changes in the records, which are the ones shown at any time. */
  live?(records: ReadonlyMap<number, R>, context: TileContext): Observable<{ index: number; change: Partial<R> }>;
}

/** The manual mode that a tile's frame offers beside its title. */
export interface TileManuMode {
  readonly enabled: Signal<boolean>;
  enable(on: boolean): void;
}
