import type { TileItem } from '@core/model/dashboard-layout';

/** What a tile can show, by the resource's number or name, and which of it the user wants to see. */
export type TileItems = Readonly<Record<string, TileItem>>;

/** The items of each tile, by its name. */
export type BoardItems = Readonly<Record<string, TileItems>>;

export const isHidden = (items: TileItems = {}, index: number): boolean => items[index]?.visible === false;

/** Adds an item, or renews its names: whether it is visible is the user's choice. */
export function addTileItem(items: TileItems = {}, item: TileItem): TileItems {
  const known = items[item.index];
  return { ...items, [item.index]: { ...item, visible: known?.visible ?? item.visible } };
}

/** Leaves out what is no longer installed. */
export const installedItems = (items: TileItems = {}, indexes: readonly TileItem['index'][]): TileItems =>
  Object.fromEntries(Object.entries(items).filter(([key]) => indexes.some((index) => String(index) === key)));

/** Exactly these, with the user's choices among them. */
export const listedItems = (items: TileItems = {}, listed: readonly TileItem[]): TileItems =>
  listed.reduce(
    (all, item) => addTileItem(all, item),
    installedItems(
      items,
      listed.map(({ index }) => index),
    ),
  );

export const withVisible = (items: TileItems, isVisible: (key: string, item: TileItem) => boolean): TileItems =>
  Object.fromEntries(Object.entries(items).map(([key, item]) => [key, { ...item, visible: isVisible(key, item) }]));

/** The choices as they were before; what has been found since keeps its own. */
export const withChoicesOf = (before: BoardItems, items: BoardItems): BoardItems =>
  Object.fromEntries(
    Object.entries(items).map(([tile, now]) => [
      tile,
      withVisible(now, (key, { visible }) => before[tile]?.[key]?.visible ?? visible),
    ]),
  );
