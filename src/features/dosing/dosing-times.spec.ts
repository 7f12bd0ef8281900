import { expect, it } from 'vitest';
import type { DosingTime } from './dosing-pump-model';
import { listed, replaceTime } from './dosing-times';
import { getPumpColors } from './pump-colors';

/** "8:5" is a dose of 5 mL at 8 o'clock. */
const times = (plan: string): DosingTime[] =>
  plan.split(' ').map((entry) => {
    const [hour, rate] = entry.split(':').map(Number);
    return { start: 60 * hour!, rate: rate! };
  });

it.each([
  ['0:0 0:5', '0:5'],
  ['12:1 8:2 24:3', '8:2 12:1'],
  ['8:1 8:2 8:3', '8:1'],
])('of the entries %s the doses are %s', (entries, doses) => {
  expect(listed(times(entries))).toEqual(times(doses));
});

it.each([
  ['added to one that is there', undefined, '8:9', undefined],
  ['added in between', undefined, '9:-4', '8:1 9:-4 10:2 12:3'],
  ['changed at its time', 1, '10:5', '8:1 10:5 12:3'],
  ['moved onto another one', 1, '8:2', undefined],
  ['deleted', 1, undefined, '8:1 12:3'],
])('keeps one dose for each time: %s', (_, old, entry, expected) => {
  const plan = times('8:1 10:2 12:3');
  const changed = replaceTime(plan, old === undefined ? undefined : plan[old], entry ? times(entry)[0] : undefined);
  expect(changed).toEqual(expected && times(expected));
});

it('gives 28 pumps a colour each', () => {
  const colors = getPumpColors(29);
  expect([new Set(colors).size, colors[0], colors[4], colors[5], colors[27], colors[28]]).toEqual([
    28,
    '#1b88ce',
    '#b3ffff',
    '#0062a8',
    '#00005a',
    '#1b88ce',
  ]);
});
