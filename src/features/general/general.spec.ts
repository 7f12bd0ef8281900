/*
 * Reads clock and versions of each model from a simulated device and checks how raw words become
 * dates, times and version numbers.
 */
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { clockOf, versionsOf } from './general.provider';

const one = { resourceIndex: 0 };

it.each([
  ['Medrix4', 753, 7613],
  ['Medrix3', 650, null],
  ['MedrixMini', 123, 7613],
  ['Roder2', 163, null],
  ['Zuzud3', 104, 7613],
  ['KQ7', 123, 7613],
  ['KQ8', 205, 7613],
] as const)('reads the firmware and the clock of a %s', async (model, firmwareVersion, wifiFirmwareVersion) => {
  const { device, simulated, outcome } = await connect(model);
  // Days count from 1 January 2000. That leap year has 366 days, so 366 is 1 January 2001.
  simulated.set(device.getDeviceDependentCode(CODES.CODE_MEDRIX4_DATE), 366);
  // Minutes since midnight: 450 is 07:30.
  simulated.set(device.getDeviceDependentCode(CODES.CODE_MEDRIX4_TIME), 450);
  const clock = await outcome(clockOf(device).read(one, 'overview', 'fresh'));
  expect(clock.date).toMatch('2001-01-01T00:00');
  // Its clock may have gone on since.
  expect(clock.time).toMatch(/T07:3[01]:00/);

  const versions = () => outcome(versionsOf(device).read(one, 'overview', 'fresh'));
  expect(await versions()).toMatchObject({ firmwareVersion, wifiFirmwareVersion });
  // An answer of 0 must not wipe out the version known from connecting.
  simulated.set(device.getDeviceDependentCode(CODES.CODE_MEDRIX4_FIRMWAREVERSION), 0);
  expect(await versions()).toMatchObject({ firmwareVersion });
});
