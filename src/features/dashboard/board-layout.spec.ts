import type { TileName } from '@app/feature/board-order';
import type { TileKind } from '@app/feature/tile-kind';
import type { TileLayoutEntry } from '@core/model/dashboard-layout';
import { Family } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { describe, expect, it } from 'vitest';
import { defaultBoard, layoutOf, storedBoard } from './board-layout';
import { buildTileTemplates } from './dashboard-tile';

const kind = (name: TileName, isOffered = true): TileKind => ({
  name,
  title: name,
  load: async () => ({ view: class {} }),
  offer: () => (isOffered ? { cols: [2, 1], rows: [1, 2] } : undefined),
});
const device = { family: Family.Medrix4 } as QuarvDevice;
const templates = buildTileTemplates(
  [kind('charts'), kind('sensors'), kind('stirrers', false), kind('temperature'), kind('datetime')],
  device,
);
const names = (tiles: readonly { name: string }[]) => tiles.map(({ name }) => name);

const entry = (
  tileName: string,
  tilePosition: number | null,
  more: Partial<TileLayoutEntry> = {},
): TileLayoutEntry => ({
  tileName,
  tilePosition,
  tileItems: {},
  tileSize: [2, 2],
  ...more,
});

describe('the board', () => {
  it('offers what the device has, in the order of its family', () => {
    expect(names(templates)).toEqual(['datetime', 'sensors', 'charts']);
    expect(names(defaultBoard(templates, device).tiles)).toEqual(['datetime', 'sensors']);
  });

  it.each([
    ['moved tiles', [entry('datetime', 1), entry('sensors', null), entry('charts', 0)], ['charts', 'datetime']],
    ['a tile that the device has lost', [entry('stirrers', 0), entry('charts', 1)], ['charts']],
    ['no tiles at all', [entry('datetime', null), entry('charts', null)], []],
  ])('comes back with %s', (_, stored, shown) => {
    const board = storedBoard(stored, templates);
    expect(names(board.tiles)).toEqual(shown);
    expect(layoutOf(board, templates).map(({ tileName, tilePosition }) => [tileName, tilePosition])).toEqual(
      names(templates).map((name) => [name, shown.includes(name) ? shown.indexOf(name) : null]),
    );
  });

  it('keeps sizes, groups and choices, also of tiles that are not on it', () => {
    const item = { index: 3, name: 'Sensor 4', visible: false };
    const stored = [
      entry('datetime', null),
      entry('sensors', 0, { tileSize: [1, 2], showCategories: true, tileItems: { 3: item } }),
      entry('charts', null, { tileItems: { 3: item } }),
    ];
    const board = storedBoard(stored, templates);
    expect(layoutOf(board, templates)).toEqual(
      stored.map((entry) => ({ ...entry, showCategories: !!entry.showCategories })),
    );
    expect(board.tiles[0]!.resize(2, 1).showCategories).toBe(false);
  });

  it('reads choices that were stored as a list', () => {
    const tileItems = [null, { index: 1, name: 'Sensor 2', visible: false }] as never;
    const { items } = storedBoard([entry('sensors', 0, { tileItems })], templates);
    expect(items['sensors']).toEqual({ 1: { index: 1, name: 'Sensor 2', visible: false } });
  });
});
