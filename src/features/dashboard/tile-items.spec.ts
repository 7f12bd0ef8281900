import { expect, it } from 'vitest';
import { listedItems } from './tile-items';

it('keeps what the user has hidden, whether a tile numbers its items or names them', () => {
  const item = (index: number | string, visible = true) => ({ index, name: `${index}`, visible });
  const before = { 3: item(3, false), pond: item('pond', false), gone: item('gone') };
  const after = listedItems(before, [item(3), item('pond'), item('new')]);
  expect(Object.entries(after).map(([key, { visible }]) => [key, visible])).toEqual([
    ['3', false],
    ['pond', false],
    ['new', true],
  ]);
});
