import { expect, it } from 'vitest';
import { packed } from './packed';

it('finds each field in its own bits, and lets none spill into another', () => {
  const { read, write } = packed<{ speed: number; alone: boolean; model: number }>({
    speed: [0, 4],
    alone: 4,
    model: [13, 3],
  });
  expect(read({ code: 1, data: 0xa015 })).toEqual({ speed: 5, alone: true, model: 5 });
  expect(write({ speed: 5, alone: true, model: 5 })).toBe(0xa015);
  expect(write({ speed: 31, alone: false, model: 0 })).toBe(15);
});
