import { expect, it } from 'vitest';
import { modeOf, type ModeWords, plainMode, readMode, writeMode } from './pump-modes';

const NOTHING = { Maxspeed: null, Pulseperiod: null, Masterpump: null, MedrixPumpchannel: null };

it.each<[what: string, words: ModeWords, read: object]>([
  ['a constant speed', [80, 0], { Mode: 0, Maxspeed: 80 }],
  ['a short pulse of 0.3 s', [848, 50], { Mode: 3, Maxspeed: 80, Pulseperiod: 0.3 }],
  ['a long pulse of 10 s', [1104, 400], { Mode: 4, Maxspeed: 80, Pulseperiod: 10 }],
  ['the longest period', [1104, 4900], { Mode: 4, Maxspeed: 80, Pulseperiod: 100 }],
  ['the time of pump 2', [2620, 768], { Mode: 10, Maxspeed: 60, Masterpump: 2 }],
  ['the fifth pump of the controller', [65280, 1024], { Mode: 255, MedrixPumpchannel: 5 }],
  ['feeding', [1280, 0], { Mode: 5 }],
])('reads and writes %s', (_, words, read) => {
  expect(readMode(words)).toEqual({ ...NOTHING, ...read });
  expect(writeMode(readMode(words))).toEqual(words);
});

it('sets nothing that nobody has chosen', () => {
  expect(readMode(plainMode(0))).toEqual({ ...NOTHING, Mode: 0 });
  expect(readMode(plainMode(10))).toEqual({ ...NOTHING, Mode: 10 });
  expect(readMode(plainMode(4))).toEqual({ ...NOTHING, Mode: 4, Pulseperiod: 2 });
  expect(readMode(plainMode(255))).toEqual({ ...NOTHING, Mode: 255, MedrixPumpchannel: 1 });
  expect(modeOf([6 * 256 + 9, 7])).toBe(6);
});
