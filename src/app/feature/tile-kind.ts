import type { Signal, Type } from '@angular/core';
import type { Loadable } from '@app/services/loader';
import type { TileItem } from '@core/model/dashboard-layout';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { TileName } from './board-order';
import type { Resource } from './bound-rows';
import type { Resources } from './device-resources';

/** The name of a page in a feature's `pages.ts`. */
export type PageName = string;

/** A kind of tile on the board. Each feature offers its own; what the tile shows is loaded when a board has it. */
export interface TileKind extends Loadable<Tile> {
  /** `BOARD_ORDER` tells which families can have it, and its place. */
  name: TileName;
  /** The key of its title, as a rule that of the page with all its items. It stands in `app/texts`. */
  title: string;
  /** How this device shows the tile. Nothing when it has none, though others of its family have one. */
  offer(device: QuarvDevice): TileOffer | undefined;
}

/** What a tile shows in its frame. */
export interface Tile<R extends Resource = Resource> {
  /** A component with those of the `TileInputs` that it uses. */
  view: Type<unknown>;
  /** Without it the tile reads nothing of its own. */
  source?: TileSource<R>;
  manualMode?(device: QuarvDevice): TileManuMode;
}

export interface TileOffer {
  /** The sizes that the tile can take, in columns and rows; it starts with the first ones. */
  cols: readonly number[];
  rows: readonly number[];
  /** The page of all items, and that of one. */
  overview?: PageName;
  details?: PageName;
  /** The second names of its items are keys of texts. */
  translateDescription?: boolean;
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
  /** Opens the details page of a record. */
  open: (record: R) => void;
  /** For a tile that reads by itself what it shows: what people choose from, once it has handed that to `list`. */
  items: Readonly<Record<string, TileItem>>;
  list: (items: readonly TileItem[]) => void;
}

/** Where a tile's records come from. */
export interface TileSource<R extends Resource = Resource> {
  /** Sources are read in four groups, one after the other. */
  readonly group: 1 | 2 | 3 | 4;
  /** Milliseconds between two readings of what is measured, where people wait to see it change. */
  readonly every?: number;
  resources(device: QuarvDevice): Resources<R>;
  /** The key of what people call one of them, as "Switch" for "Switch 2", where it has no name of its own. */
  readonly noun?: string;
  /** What people choose from when hiding items: the user's own name for it, and whether a new board shows it. */
  item?(record: R): { subName?: string; visible: boolean };
  /** It needs somebody's help. The tile says so beside its title, since the record may lie below its edge. */
  isInAlarm?(record: R, device: QuarvDevice): boolean;
  /** For a tile whose records can be shown in groups: the group of a record, and its place among the groups. */
  category?(record: R): { order: number; title: string };
}

/** The manual mode that a tile's frame offers beside its title. */
export interface TileManuMode {
  readonly enabled: Signal<boolean>;
  enable(on: boolean): void;
}
