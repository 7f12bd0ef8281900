import { expect, it } from 'vitest';
import { volumeOf } from './tube-volume';

it.each([
  [4, 100, false, 13],
  [4, 100, true, 20],
  [4, 40 * 2.54, false, 13],
  [6, 100, false, 28],
])('a tube of %d mm and %d cm (with filter: %s) holds %d mL', (diameter, length, addFilter, volume) => {
  expect(volumeOf({ diameter, length, addFilter })).toBe(volume);
});
