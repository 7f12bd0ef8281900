import { expect, it } from 'vitest';
import { packed } from './packed';

interface Pump {
  speed: number;
  alone: boolean;
  quiet: boolean;
  feeders: readonly number[];
}

const WORD = { speed: [0, 4], alone: 4, quiet: { not: 5 }, feeders: { from: 12, count: 4 } } as const;
const pump: Pump = { speed: 5, alone: true, quiet: true, feeders: [0, 2] };

it.each([
  ['keeps', 'kept', 0x5f55, 0x0fcf],
  ['clears', 'cleared', 0x5015, 0x000f],
] as const)('finds each field in its own bits, and %s all others', (_, others, word, off) => {
  const { read, write } = packed<Pump>(WORD, others);
  expect(read({ data: word })).toEqual(pump);
  expect(write(pump, { data: 0x2f4a })).toBe(word);
  // None spills into another.
  expect(write({ speed: 31, alone: false, quiet: true, feeders: [] }, { data: 0xffff })).toBe(off);
});
