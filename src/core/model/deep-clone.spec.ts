// @vitest-environment node

import { expect, it } from 'vitest';
import { deepClone } from './deep-clone';

class Tile {
  items = new Uint8Array([1, 2]);
  created = new Date(0);
  self: Tile = this;
  constructor(
    public place: { row: number } | null,
    readonly open: () => string,
  ) {}
  row() {
    return this.place?.row;
  }
}

it('copies all data of a record with its class, and shares its functions', () => {
  const tile = new Tile({ row: 1 }, () => 'opened');
  const copy = deepClone([tile])[0]!;
  expect(copy).toEqual(tile);
  expect([copy.self === copy, copy.open === tile.open]).toEqual([true, true]);

  tile.place!.row = 2;
  tile.items[0] = 9;
  tile.created.setTime(5);
  expect([copy.row(), copy.items[0], copy.created.getTime()]).toEqual([1, 1, 0]);
});
