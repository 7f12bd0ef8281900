import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, it, vi } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { EMPTY_GENERAL } from './general-model';
import { generalProvider } from './general.provider';
import { generalSource } from './tile/general-source';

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
  simulated.set(device.GetDeviceDependentCode(CODES.CODE_MEDRIX4_DATE), 366);
  simulated.set(device.GetDeviceDependentCode(CODES.CODE_MEDRIX4_TIME), 450);
  const general = await outcome(generalProvider(device).getParasViewConnector(true));
  expect(general).toMatchObject({ firmwareVersion, wifiFirmwareVersion });
  expect(general.date_ISO8601).toMatch('2001-01-01T00:00');
  expect(general.time_ISO8601).toMatch('T07:30:00');

  simulated.set(device.GetDeviceDependentCode(CODES.CODE_MEDRIX4_FIRMWAREVERSION), 0);
  expect(await outcome(generalProvider(device).getParasViewConnector(true))).toMatchObject({ firmwareVersion });
});

it('follows the clock only while the board shows it', async () => {
  const { device, simulated, wait } = await connect('Medrix4');
  const changes = vi.fn();
  const follow = (...tiles: string[]) =>
    generalSource.live!(0, () => EMPTY_GENERAL, { device, tiles: new Set(tiles), text: String }).subscribe(changes);
  const info = follow('info');
  await wait(20_000);
  expect(changes).not.toHaveBeenCalled();
  info.unsubscribe();

  follow('info', 'datetime');
  await wait(1000);
  simulated.set(CODES.CODE_MEDRIX4_TIME, 61);
  await wait(6000);
  const { time_ISO8601 } = changes.mock.calls.map(([change]) => change).findLast(({ time_ISO8601 }) => time_ISO8601);
  // The device's clock may have turned a minute since.
  expect(time_ISO8601).toMatch(/T01:0[12]:00/);
});
