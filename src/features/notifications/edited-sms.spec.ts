import { expect, it } from 'vitest';
import { fromEdited, inputsWith, toEdited } from './edited-sms';
import { EMPTY_SMS } from './sms-model';

it.each([
  ['an alarm', 4, { ConditionSource: 4, digInputIndex: 0 }, undefined],
  ['the third input of the module', 7, { ConditionSource: 5, digInputIndex: 2 }, 4],
  ['a power cut', 9, { ConditionSource: 9, digInputIndex: 0 }, undefined],
  ['the last external input', 25, { ConditionSource: 10, digInputIndex: 15 }, 16],
  ['what the app doesn’t know', 26, { ConditionSource: 26, digInputIndex: 0 }, undefined],
])('shows %s as people know it, and keeps it', (_, ConditionSource, shown, inputs) => {
  const sms = { ...EMPTY_SMS, ConditionSource, SendTimeDuration: 0 };
  expect(toEdited(sms)).toMatchObject(shown);
  expect(inputsWith(shown.ConditionSource)?.count).toBe(inputs);
  expect(fromEdited(toEdited(sms))).toEqual(sms);
});
