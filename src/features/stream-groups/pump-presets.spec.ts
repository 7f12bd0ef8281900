/*
 * Checks the rules of the wave presets: what passes between a preset and a set, how names stay
 * unique, and which presets old firmware is offered. The tests share one saved preset, built
 * through presetOf() from an empty set.
 */
import { expect, it } from 'vitest';
import {
  BUILT_IN_PRESETS,
  isForOldFirmware,
  numberedName,
  presetOf,
  settingsOf,
  withBuiltIn,
  withPreset,
} from './pump-presets';
import { clockText, EMPTY_SET } from './stream-group-model';

/**
 * The mode lies in the low four bits of the word and the sensor in bits 12 and 13, so this one
 * holds 8 and 2 * 4096 = 8192.
 */
const wave = { ...presetOf({ ...EMPTY_SET, description: 'Wave 12', Mode: 8, FlowSensorIndex: 2 }) };

it('changes the waves of a set, and leaves alone when it runs', () => {
  const calm = BUILT_IN_PRESETS.find(({ Description }) => Description === 'Calm shore')!;
  // These three are fields that a preset must not touch, so they get values that would show a
  // change.
  const set = { ...EMPTY_SET, ActivationMode: 1, ActivationDetails: 7, Reserved: 2 };
  expect({ ...set, ...settingsOf(calm) }).toEqual({
    ...set,
    description: 'Calm shore',
    Mode: 1,
    WaveForm: 1,
    WavePattern: 1,
    MinWaveDuration: 8,
    MaxWaveDuration: 14,
    MinDuration: clockText(1800),
    MaxDuration: clockText(1800),
    WaveIntensity: 70,
  });
  // Both values come back out of the packed word, so this covers packing and unpacking.
  expect(settingsOf(wave)).toMatchObject({ Mode: 8, FlowSensorIndex: 2 });
  expect(wave).toMatchObject({ Start: 0, End: 0, ImageIndex: 7, CanBeDeleted: true });
});

it('lists each name once, and offers to old firmware only what that can do', () => {
  // Doubles on purpose: the built-in presets again, a saved one with a built-in name, and the same
  // one twice. Eight names remain, seven built-in and "Wave 12".
  const presets = withBuiltIn([...BUILT_IN_PRESETS, wave, { ...wave, Description: 'Gyre' }, wave]);
  expect(presets.map(({ Description }) => Description).slice(6)).toEqual(['Constant', 'Wave 12']);
  expect(presets.filter(isForOldFirmware).map(({ ImageIndex }) => ImageIndex)).toEqual([0, 1, 2]);
  // A preset that replaces another keeps the picture of the old one, so the 3 is dropped and the
  // wave form alone changes.
  const changed = withPreset(presets, { ...wave, WaveForm: 2, ImageIndex: 3 });
  expect(changed[7]).toEqual({ ...wave, WaveForm: 2 });
});

// With 12 letters at most, " 1" leaves ten for the name: "Reef crest" just fits, and the long one
// is cut. "Wave 12" loses its old number first.
it.each([
  ['Reef crest', 'Reef crest 1'],
  ['Wave 12', 'Wave 1'],
  ['A very long name', 'A very lon 1'],
])('gives "%s" a number that is free and fits', (name, numbered) => {
  expect(numberedName([wave], name, 12)).toBe(numbered);
  // Once the first numbered name is taken as well, the next number has to follow.
  expect(numberedName([wave, { ...wave, Description: numbered }], name, 12)).toBe(numbered.replace('1', '2'));
});
