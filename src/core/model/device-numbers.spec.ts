// @vitest-environment node

import { expect, it } from 'vitest';
import { DEVICE_NUMBERS, GetDevicenumber } from './device-numbers';

it('reads the model out of a serial number', () => {
  expect([12165001, 999, 4294967295].map(GetDevicenumber)).toEqual([DEVICE_NUMBERS.DEVICENUMBER_MEDRIX_ZE, 0, 967]);
});
