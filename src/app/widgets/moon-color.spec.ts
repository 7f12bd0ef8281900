import { expect, it } from 'vitest';
import { mixAtPlace, mixedColor, mixOfWord, placeOfMix, withShare, wordOfMix } from './moon-color';
import { readColor } from './shade';

const COLORS = ['#50c8ff', '#1e28dc', '#ffffff'].map((color) => readColor(color)!);

it.each([
  ['the middle', 0.5, 0.618, 32767, '#7aa5f3'],
  ['the top', 0.5, 0.145, 992, '#50c8ff'],
  ['far above it', 0.5, -3, 992, '#50c8ff'],
  ['the lower left corner', 0.09, 0.855, 31744, '#1e28dc'],
  ['the lower right corner', 0.91, 0.855, 31, '#ffffff'],
  ['the edge between top and right', 0.705, 0.5, 1023, '#a8e4ff'],
])('mixes moonlight at %s', (_, x, y, word, color) => {
  const mix = mixAtPlace({ x, y });
  expect([wordOfMix(mix), mixedColor(mix, COLORS)]).toEqual([word, color]);
});

it('shows each word of the device where it was mixed, and darkness in the middle', () => {
  for (const word of [992, 31744, 1023, 19231, 32767])
    expect(wordOfMix(mixAtPlace(placeOfMix(mixOfWord(word))))).toBe(word);
  expect(placeOfMix(mixOfWord(0))).toEqual(placeOfMix(mixOfWord(32767)));
});

it('changes one colour and keeps the others in their proportion', () => {
  expect(wordOfMix(withShare([1, 0.5, 0], 0, 0.5))).toBe(32736);
  expect(wordOfMix(withShare([1, 0, 0], 0, 0))).toBe(31775);
  expect(wordOfMix(withShare([1, 1, 1], 2, 1))).toBe(31);
});
