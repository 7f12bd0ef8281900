import type { Signal, Type } from '@angular/core';
import type { Loadable } from '@app/services/loader';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { Observable } from 'rxjs';
import type { TileName } from './board-order';

/** The name of a page in a feature's `pages.ts`. */
export type PageName = string;

/** A kind of tile on the board. Each feature offers its own; what the tile shows is loaded when a board has it. */
export interface TileKind extends Loadable<Tile> {
  /** `BOARD_ORDER` tells which families can have it, and its place. */
  name: TileName;
  /** The key of its title among those of the tiles. */
  title: string;
  /** How this device shows the tile. Nothing when it has none, though others of its family have one. */
  offer(device: QuarvDevice): TileOffer | undefined;
}

/** What a tile shows in its frame. */
export interface Tile {
  /** A component with those of the `TileInputs` that it uses. */
  view: Type<unknown>;
  /** Kinds with the same source share what it reads. */
  source?: TileSource<object>;
  manualMode?(device: QuarvDevice): TileManuMode;
}

export interface TileOffer {
  /** The sizes that the tile can take, in columns and rows; it starts with the first ones. */
  cols: readonly number[];
  rows: readonly number[];
  /** The page of all items, and that of one. The board leads only to pages that exist. */
  overview?: PageName;
  details?: PageName;
  /** What the tile's view shows on this device. */
  paras?: object;
}

/** The inputs that the board sets on a tile's view. A view declares those that it uses. */
export interface TileInputs<R> {
  /** What the user wants to see, in the order of the resources, and always up to date. */
  records: readonly R[];
  /** How many more are on their way. A view that keeps their places free doesn't move what people are reading. */
  awaited: number;
  size: readonly [columns: number, rows: number];
  paras: object;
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
  /** Read for the first time: whether the user wants to see it is yet to be found out. */
  isNew?: boolean;
}

/** Where a tile's records come from. */
export interface TileSource<R> {
  /** Sources are read in four groups, one after the other. */
  group: 1 | 2 | 3 | 4;
  /** What the device has of these; without it there is one. */
  list?(context: TileContext): Observable<Resource[]>;
  read(resource: Resource, context: TileContext): Observable<R>;
  /**
   * What changes by itself in a record, which the source is given as it is at any time. It emits with each answer of the
   * device: a record of which nothing is heard for long is no longer shown.
   */
  live?(index: number, record: () => R, context: TileContext): Observable<Partial<R>>;
  /** What the user chooses from when hiding items. */
  item?(record: R, resource: Resource): { name: string; subName?: string; visible: boolean; category?: string };
  /** For a tile whose records can be shown in groups: the group of a record, and its place among the groups. */
  category?(record: R): { order: number; title: string };
}

/** The manual mode that a tile's frame offers beside its title. */
export interface TileManuMode {
  readonly enabled: Signal<boolean>;
  enable(on: boolean): void;
}
