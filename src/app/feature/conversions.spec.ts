import { expect, it } from 'vitest';
import { type ConversionName, CONVERSIONS } from './conversions';

const today = new Date().toLocaleDateString('sv');
const write = (name: ConversionName, value: unknown) => CONVERSIONS[name].write(value as never);

it.each<[ConversionName, number, unknown]>([
  ['flag', 1, true],
  ['time', 90, expect.stringMatching(`^${today}T01:30:00[+-]\\d\\d:\\d\\d$`)],
  ['date', 30, '2000-01-31T00:00:00Z'],
  ['color16', 0xf800, '#ff0000'],
  ['color32', 0xff0001, '#ff0001'],
])('turns a number into a %s and back', (name, number, value) => {
  const read = CONVERSIONS[name].read(number);
  expect(read).toEqual(value);
  expect(write(name, read)).toBe(number);
});

it.each<[ConversionName, string, number]>([
  ['time', '2027-07-01T07:30:59+11:00', 450],
  ['date', '2000-01-31T23:00:00+02:00', 30],
])('writes a %s as it stands in its own offset', (name, text, number) => {
  expect(write(name, text)).toBe(number);
});
