// @vitest-environment node

import { Family } from '@core/model/family';
import { readdirSync, readFileSync } from 'node:fs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Clock } from '../clock';
import { Memory } from '../memory';
import { busDevices } from './bus-devices';
import * as features from './index';

let device: Memory;

beforeEach(() => {
  // The fake clock must be in place before the device is built, so that its seconds and times
  // follow the clock that the tests move.
  vi.useFakeTimers({ now: new Date(2027, 0, 4, 12, 30) });
  device = new Memory(Family.Medrix4);
  new Clock(device);
  for (const feature of Object.values(features)) feature(device);
});
afterEach(() => {
  device.stop();
  vi.useRealTimers();
});

it('lists every feature', () => {
  const list = readFileSync('simulator/features/index.ts', 'utf8');
  const files = readdirSync('simulator/features').map((file) => file.replace('.ts', ''));
  // The bus devices are left out because they take a list first and only then give a feature.
  const given = files.filter((file) => !['index', 'features.spec', 'bus-devices'].includes(file));
  // Comparing the list of missing names, not a count, makes a failure say which feature was
  // forgotten.
  expect(given.filter((file) => !list.includes(`'./${file}'`))).toEqual([]);
});

it.each([
  ['Medrix3', 32, undefined],
  ['MedrixMini', 4, undefined],
  ['Roder2', undefined, 2540],
  ['Zuzud3', undefined, 2540],
  ['KQ7', undefined, undefined],
  ['KQ8', undefined, undefined],
] as const)('gives a %s what its family has of each feature', (name, sensorCount, temperature) => {
  // No Clock is put on this memory, so features must be installable without one. Undefined in the
  // table stands for a code that the family lacks.
  const other = new Memory(Family[name]);
  for (const feature of Object.values(features)) feature(other);
  other.stop();
  expect([other.get(other.code('GETSENSORCOUNT')), other.get(other.code('ACTTEMP'))]).toEqual([
    sensorCount,
    temperature,
  ]);
});

describe('codes that features share', () => {
  it('bring each command to the feature that takes it', () => {
    const taken = vi.fn();
    device.shared.onCommand(200, taken);
    // One byte each, from the lowest: the command and its three arguments. 255 << 24 is negative
    // in JavaScript, so this also checks that the last argument comes out as 255.
    device.set(device.code('INVOKESPECIALFUNCTION'), 200 | (1 << 8) | (7 << 16) | (255 << 24));
    device.set(device.code('INVOKESPECIALFUNCTION'), 201);
    expect(taken.mock.calls).toEqual([[1, 7, 255]]);
  });

  it('raise an alarm for whichever feature has one', () => {
    let isRaised = false;
    device.shared.raise('MISCALARMMASK', 31, () => isRaised);
    device.shared.raise('MISCALARMMASK', 0, () => true);
    // A second source for the same bit that is not raised must not clear the first one.
    device.shared.raise('MISCALARMMASK', 0, () => false);
    const mask = () => device.get(device.code('MISCALARMMASK'));
    // The elements are evaluated in order, so the first mask is read before the flag changes. Bit
    // 31 must give a positive number.
    expect([mask(), (isRaised = true) && mask()]).toEqual([1, 2 ** 31 + 1]);
  });

  it('belong to one feature alone unless they are shared', () => {
    // A feature has already defined this code, so defining it again has to fail.
    expect(() => device.define(device.code('OPMODE'), () => 0)).toThrow();
  });
});

it('tells how its resources lie in the codes', () => {
  const layouts = { 20014: 1705988, 30000: 395268, 20114: 1378308, 20198: 131864, 30024: 66328 };
  for (const [code, word] of Object.entries(layouts)) expect(device.get(Number(code))).toBe(word);
});

it('raises an alarm while a reading is out of its band', () => {
  const [temperature, fahrenheit, state, mask] = [10000, 10001, 10003, 10700];
  // 25.3 °C are 77.54 °F, kept in tenths as 775; 30.0 °C below become 860.
  expect([temperature, fahrenheit, state, mask].map((code) => device.get(code))).toEqual([253, 775, 0, 0]);
  device.set(temperature, 300);
  expect([temperature, fahrenheit, state, mask].map((code) => device.get(code))).toEqual([300, 860, 256, 1]);
});

describe('switches', () => {
  const [state, manual, current] = [10048, 10049, 10050];
  const isOn = (channel: number) => ((device.get(device.code('SP_STATE')) as number) >> channel) & 1;

  it('follow timers, sensors and the clock', () => {
    // The timer runs from 8 to 20 h, and the tank is too cold.
    expect([0, 1, 2, 6].map(isOn)).toEqual([1, 1, 0, 1]);
    device.set(10000, 280);
    // Moving the time fires no timers, so the states must come from the clock at the moment of
    // reading. At 20:00 sharp the timer is already off.
    vi.setSystemTime(new Date(2027, 0, 4, 20));
    expect([0, 1, 2, 6].map(isOn)).toEqual([0, 0, 0, 1]);
  });

  it('obey the hand for as long as it gives signs of life', () => {
    // Outside operation mode 5 the mask is not accepted and reads 0.
    device.set(manual, 0b101);
    expect(device.get(manual)).toBe(0);

    device.set(device.code('OPMODE'), 5);
    device.set(manual, 0b101);
    device.set(state, 0b100);
    // The mask 0b101 takes over channels 0 and 2, which then follow the written state. Channel 1
    // keeps its own control although its bit was written as 0.
    expect([0, 1, 2].map(isOn)).toEqual([0, 1, 1]);
    expect((device.get(current) as Uint8Array).slice(0, 6)).toEqual(new Uint8Array([0, 0, 160, 0, 170, 0]));

    // Five seconds without another write end the manual mode, and the channels return to their own
    // control.
    vi.advanceTimersByTime(5000);
    expect([0, 1, 2].map(isOn)).toEqual([1, 1, 0]);
    expect(device.get(device.code('OPMODE'))).toBe(0);

    device.set(device.code('OPMODE'), 5);
    device.set(manual, 0b101);
    // Leaving the mode must also forget the mask, or entering it again would bring back the old
    // choice.
    device.set(device.code('OPMODE'), 0);
    device.set(device.code('OPMODE'), 5);
    expect([0, 1, 2].map(isOn)).toEqual([1, 1, 0]);
  });
});

it('passes its bus windows on to the selected bus device', () => {
  // Both bars share everything but one special code, so only that value, 5 or 7, tells which one
  // is selected.
  const powerBar = { serialNumber: 1, address: 261, type: 10, firmwareVersion: 108, specialCodes: { 10: 7 } };
  busDevices([{ ...powerBar, specialCodes: { 10: 5 } }, powerBar])(device);
  expect(device.get(10800)).toBe(2);
  device.set(10805, 1);
  // The address 261 is split: its low byte 5 follows the four bytes of the serial number, and its
  // high byte 1 comes last.
  expect(device.get(10801)).toEqual(new Uint8Array([1, 0, 0, 0, 5, 10, 108, 0, 1]));
  expect([60010, 60011].map((code) => device.get(code))).toEqual([7, undefined]);
});
