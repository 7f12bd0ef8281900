// @vitest-environment node

import { expect, it } from 'vitest';
import { readFeederAlarms, readMiscAlarms } from './alarm-masks';
import { bitsOf, wordOf } from './bits';

it('finds the resources in an alarm mask, also the last one', () => {
  expect([0, 5, 2 ** 31, -(2 ** 31)].map(bitsOf)).toEqual([[], [0, 2], [31], [31]]);
  expect(wordOf([0, 2])).toBe(5);
});

it('tells a power cut from an alarm of a flow sensor that the device has', () => {
  expect(readMiscAlarms(8 + 256, 1)).toMatchObject({ Powercut_IsPowercut: true, Flowsensors_AlarmIndexes: [0] });
  expect(readMiscAlarms(512, 1)).toMatchObject({ Powercut_IsPowercut: false, Flowsensors_AlarmIndexes: [] });
});

it('tells a low feeder from an empty one', () => {
  expect(readFeederAlarms(0x0201, 2)).toEqual([
    { resourceIndex: 0, IsAlarm: true, IsIRBarrierAlarm: false },
    { resourceIndex: 1, IsAlarm: false, IsIRBarrierAlarm: true },
  ]);
  expect(readFeederAlarms(0x0200, 1)).toEqual([]);
  expect(readFeederAlarms(0x0100, 9)).toHaveLength(1);
});
