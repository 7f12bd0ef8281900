import { Injector, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form } from '@angular/forms/signals';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { expect, it } from 'vitest';
import { setRules } from './set-rules';
import { clockText, type CurrentPumpGroupParaSet, EMPTY_SET } from './stream-group-model';

/** A set under the rules, as it is read from a device that was never set up, but for some fields. */
function ruled(changes: Partial<CurrentPumpGroupParaSet>, isSupported = true) {
  const rules = setRules(getValidationParas(undefined).streamGroups, isSupported);
  return form(signal({ ...EMPTY_SET, ...changes }), rules, { injector: TestBed.inject(Injector) });
}

const STEPS = ['MinDuration', 'MaxDuration'];

it.each([
  [{ Mode: 0 }, true, []],
  [{ Mode: 1 }, true, ['WaveForm', 'WavePattern', 'RandomReduction', 'WaveIntensity']],
  [{ Mode: 2, WavePattern: 1 }, true, ['WaveForm', 'WavePattern', 'WaveIntensity']],
  [{ Mode: 3 }, true, [...STEPS, 'WaveForm', 'WavePattern', 'RandomReduction', 'WaveIntensity']],
  [{ Mode: 8 }, true, ['FlowSensorIndex']],
  [
    { Mode: 7, WaveForm: 1, WavePattern: 1 },
    false,
    [...STEPS, 'WaveForm', 'MinWaveDuration', 'MaxWaveDuration', 'RandomReduction'],
  ],
] as const)('asks for %j, with patterns: %s, only what it needs', (changes, isSupported, shown) => {
  const set = ruled(changes, isSupported);
  const conditional = [
    ...[set.FlowSensorIndex, set.MinDuration, set.MaxDuration, set.WaveForm, set.WavePattern],
    ...[set.MinWaveDuration, set.MaxWaveDuration, set.RandomReduction, set.WaveIntensity],
  ];
  const open = conditional.filter((field) => !field().hidden()).map((field) => field().keyInParent());
  expect(open.sort()).toEqual([...shown].sort());
});

const steps = { MinDuration: clockText(60), MaxDuration: clockText(30) };
it.each([
  [{ Mode: 1 }, true],
  [{ Mode: 3 }, false],
  [{ Mode: 3, ...steps }, true],
  [{ Mode: 1, WaveForm: 1 }, false],
  [{ Mode: 1, WaveForm: 1, MinWaveDuration: 2.5, MaxWaveDuration: 2.5 }, true],
  [{ Mode: 1, WaveForm: 1, MinWaveDuration: 3, MaxWaveDuration: 2 }, false],
  [{ Mode: 1, WaveIntensity: 50.5 }, false],
])('accepts %j: %s', (changes, isValid) => {
  expect(ruled(changes)().valid()).toBe(isValid);
});
