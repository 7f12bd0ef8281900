// @vitest-environment node

import { expect, it } from 'vitest';
import { RGBColor } from './rgb-color';

const channels = ({ Red, Green, Blue, Alpha }: RGBColor) => [Red, Green, Blue, Alpha];

it('keeps every 16-bit word', () => {
  const changed = Array.from({ length: 65536 }, (_, word) => word).filter(
    (word) => new RGBColor(word, 16).toWord16() !== word,
  );
  expect(changed).toEqual([]);
});

it.each([
  ['a 16-bit word', new RGBColor(0xf800, 16), [255, 0, 0, 255]],
  ['a 32-bit word', new RGBColor(0x80030201, 32), [1, 2, 3, 128]],
  ['a 32-bit word in the other order', new RGBColor(0x80030201, 32, false), [3, 2, 1, 0]],
  ['six digits', new RGBColor('#f4df42'), [244, 223, 66, 255]],
  ['three digits', new RGBColor('fff'), [255, 255, 255, 255]],
  ['four digits', new RGBColor('#0f08'), [0, 255, 0, 136]],
  ['five digits', new RGBColor('#12345'), [0, 0, 0, 0]],
  ['no colour', new RGBColor('rgb(236,64,64)'), [0, 0, 0, 0]],
  ['1000 K', RGBColor.calcRGBFromCCT(1000), [255, 67, 0, 255]],
  ['2700 K', RGBColor.calcRGBFromCCT(2700), [255, 166, 87, 255]],
  ['6500 K', RGBColor.calcRGBFromCCT(6500), [255, 254, 250, 255]],
  ['6600 K', RGBColor.calcRGBFromCCT(6600), [254, 255, 251, 255]],
  ['10000 K', RGBColor.calcRGBFromCCT(10000), [201, 218, 255, 255]],
])('reads %s', (_, colour, expected) => {
  expect(channels(colour)).toEqual(expected);
});

it('writes words and texts', () => {
  const colour = new RGBColor([5, 0, 255]);
  expect([colour.toWord32(), colour.toWord32(false)]).toEqual([0xffff0005, 0x0500ff]);
  expect([colour.toHex(), colour.toHex(true)]).toEqual(['#0500ff', '#0500ffff']);
});

it.each([
  ['lighten', [15, 75], [200, 100, 50], ['238,138,88', '255,176,126', '255,214,164']],
  ['darken', [15, 80], [100, 60, 30], ['62,22,0']],
  ['lighten', [10], [250, 250, 250], []],
] as const)('can %s by %s up to the limit', (change, [percent, limit], start, steps) => {
  const colour = new RGBColor(start);
  const seen: string[] = [];
  while (colour[change](percent, limit)) seen.push(channels(colour).slice(0, 3).join());
  expect(seen).toEqual(steps);
});
