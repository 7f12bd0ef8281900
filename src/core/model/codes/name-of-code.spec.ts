// @vitest-environment node

import { expect, it } from 'vitest';
import { Family } from '../family';
import { MEDRIX4_CODES as CODES } from './medrix4-codes';
import { describeValue } from './name-of-code';

it.each([
  [CODES.CODE_MEDRIX4_TIMER1_PROPS, 128, 'TIMER1_PROPS = 128'],
  [CODES.CODE_MEDRIX4_TIMER1_PROPS + 2 * 21, 128, 'TIMER1_PROPS of 3 = 128'],
  [CODES.CODE_MEDRIX4_SENSORPARA1_ACTVALUE + 1000, 254, 'SENSORPARA1_ACTVALUE of 5 = 254'],
  [CODES.CODE_MEDRIX4_WIFI_STA_PASSPHRASE, 'secret', 'WIFI_STA_PASSPHRASE = ***'],
  [57999, 1, '57999 = 1'],
])('calls code %i by its name', (code, value, text) => {
  expect(describeValue(Family.Medrix4, code, value)).toBe(text);
});
