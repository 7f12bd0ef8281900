import { BOARD_ORDER } from '@app/feature/board-order';
import type { TileItem, TileLayoutEntry } from '@core/model/dashboard-layout';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { DashboardTile } from './dashboard-tile';
import type { BoardItems, TileItems } from './tile-items';

/** What people see: the tiles in their order, and what each of them shows. */
export interface Board {
  readonly tiles: readonly DashboardTile[];
  readonly items: BoardItems;
}

/** The board of a device that has none yet. */
export function defaultBoard(templates: readonly DashboardTile[], device?: QuarvDevice): Board {
  const names = device ? BOARD_ORDER[device.family].first : [];
  return { tiles: names.flatMap((name) => templates.find((tile) => tile.name === name) ?? []), items: {} };
}

/** The board as it was stored, with the tiles that the device still has. It may be empty. */
export function storedBoard(stored: readonly TileLayoutEntry[], templates: readonly DashboardTile[]): Board {
  const tiles = stored
    .filter(({ tilePosition }) => tilePosition !== null)
    .sort((one, other) => one.tilePosition! - other.tilePosition!)
    .flatMap(({ tileName, tileSize, showCategories }) => {
      const template = templates.find(({ name }) => name === tileName);
      if (!template) return [];
      return [template.withCategories(!!showCategories).resize(...(tileSize ?? template.size))];
    });
  const items = Object.fromEntries(stored.map(({ tileName, tileItems }) => [tileName, storedItems(tileItems)]));
  return { tiles, items };
}

/** Older lists of items are arrays with holes. */
const storedItems = (items: Record<string, TileItem | null> | null | undefined): TileItems =>
  Object.fromEntries(Object.entries(items ?? {}).filter((entry): entry is [string, TileItem] => !!entry[1]));

/** One entry for each tile that the device has, on the board or not. */
export function layoutOf({ tiles, items }: Board, templates: readonly DashboardTile[]): TileLayoutEntry[] {
  return templates.map(({ name: tileName }) => {
    const tileItems = { ...items[tileName] };
    const position = tiles.findIndex(({ name }) => name === tileName);
    const tile = tiles[position];
    return tile
      ? { tileName, tilePosition: position, tileItems, tileSize: [...tile.size], showCategories: tile.showCategories }
      : { tileName, tilePosition: null, tileItems, tileSize: [2, 2], showCategories: false };
  });
}
