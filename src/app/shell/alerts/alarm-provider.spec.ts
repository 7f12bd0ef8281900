import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { CURRENT_DEVICE } from '@app/services/current-device';
import en from '@app/texts/en.json';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { ManagedDevice } from '@core/model/managed-device';
import { feeders } from '@simulator/features/feeders';
import { reminders } from '@simulator/features/reminders';
import { sensors } from '@simulator/features/sensors';
import { expect, it } from 'vitest';
import { connect } from '../../../../tests/connected-device';
import { AlarmProvider } from './alarm-provider';

const {
  CODE_MEDRIX4_MISCALARMMASK: MISC,
  CODE_MEDRIX4_GETFLOWSENSORCOUNT: FLOW_SENSORS,
  CODE_MEDRIX4_DOSERALARMMASK: PUMPS,
  CODE_MEDRIX4_DOSERWARNINGMASK: PUMP_WARNINGS,
  CODE_MEDRIX4_LEVELCONTROLARMMASK: LEVELS,
  CODE_MEDRIX4_SENSORPARA1_ACTVALUE: TEMPERATURE,
} = CODES;

/** The alarm provider beside a connected device. */
async function start(...connection: Parameters<typeof connect>) {
  // Needs real time to load.
  await import('@features/alarms/alarms.provider');
  const connected = await connect(...connection);
  TestBed.configureTestingModule({ providers: [provideTranslateService({ lang: 'en' })] });
  TestBed.inject(TranslateService).setTranslation('en', en);
  TestBed.inject(CURRENT_DEVICE).set(connected.device);
  const alarms = TestBed.inject(AlarmProvider);
  const titles = () => alarms.alerts().map(({ color, title }) => `${color}: ${title}`);
  return { ...connected, alarms, titles };
}

it.each([
  [
    'several masks, the worst first',
    'Medrix4',
    { [MISC]: 8 + 1, [PUMPS]: 5, [PUMP_WARNINGS]: 4, [LEVELS]: 2 },
    [
      'danger: Power cut',
      'danger: MXB-Communication',
      'danger: Dosing pump 1',
      'danger: Dosing pump 3',
      'danger: Level control 2',
      'warning: Dosing pump 3',
    ],
  ],
  ['the last bit', 'Medrix4', { [PUMPS]: 2 ** 31 }, ['danger: Dosing pump 32']],
  [
    'analysers and flow sensors',
    'Medrix4',
    { [MISC]: 2 + 4 + 16 + 32 + 256 + 512, [FLOW_SENSORS]: 1 },
    ['danger: KH Warden', 'danger: KH Warden', 'danger: ION Warden', 'danger: ION Warden', 'danger: Flow-sensor 1'],
  ],
  ['no flow sensors where the family has none', 'MedrixMini', { [MISC]: 8 + 256 }, ['danger: Power cut']],
  ['nothing', 'Zuzud3', {}, []],
] as const)('lists %s', async (_, model, values, expected) => {
  const { alarms, titles, wait } = await start(model, { values });
  alarms.start();
  await wait(5000);
  expect(titles()).toEqual(expected);
});

it('tells of feeders that run empty, and of reminders on their day with their texts', async () => {
  const { alarms, titles, wait } = await start('Medrix4', { features: [feeders, reminders] });
  alarms.start();
  await wait(12_000);
  expect(titles()).toEqual([
    ...['danger: Auto. feeder 3', 'danger: Auto. feeder 4', 'danger: Auto. feeder 4'],
    ...['warning: Auto. feeder 2', 'info: Reminder 1', 'info: Reminder 2'],
  ]);
  expect(alarms.alerts().at(-1)).toMatchObject({ message: 'Change the water', resourceIndex: 1 });
});

it('names a sensor in alarm, for as long as it is in alarm and the device is connected', async () => {
  const { alarms, titles, device, simulated, wait } = await start('Medrix4', { features: [sensors] });
  device.sensorDescriptionTranslations = { TEMPERATURE: { NAME: 'Temperature' } };
  alarms.start();
  await wait(5000);
  expect(titles()).toEqual([]);
  simulated.set(TEMPERATURE, 400);
  await wait(5000);
  expect(titles()).toEqual(['danger: Temperature 1']);
  simulated.set(TEMPERATURE, 260);
  await wait(5000);
  expect(titles()).toEqual([]);

  simulated.set(TEMPERATURE, 400);
  await wait(5000);
  alarms.stop();
  await wait(5000);
  expect(titles()).toEqual([]);
});

it.each([
  [29, undefined],
  [30, '+0.5'],
  [45, '+1'],
  [-45, '-0.5'],
  [-120, '-2'],
])('tells of a clock that is %i minutes ahead', async (minutes, hours) => {
  const { alarms, device } = await start('Medrix4', {});
  device.timeOffsetToLocalTimeInSeconds = minutes * 60;
  alarms.start();
  const said = alarms.alerts().map(({ message }) => / is (\S+) hour/.exec(message)?.[1]);
  expect(said).toEqual(hours ? [hours] : []);
});

it.each([
  [753, undefined, ['info: Firmware update available']],
  [754, undefined, []],
  [753, 754, []],
  [753, 753, ['info: Firmware update available']],
])('tells of firmware newer than %s, unless people have seen %s', async (firmwareVersion, Device, expected) => {
  const { alarms, titles, device } = await start('Medrix4', {});
  Object.assign(device, { firmwareVersion, latestFirmwareVersion: 754 });
  const record = Object.assign(new ManagedDevice(), { LastFirmwareSkipped: { Device } });
  TestBed.inject(CURRENT_DEVICE).set(device, record, 'Medrix 4');
  alarms.start();
  expect(titles()).toEqual(expected);
});

it('keeps one alert of each type, and those of the app over a disconnect', async () => {
  const { alarms, titles, wait } = await start('Medrix4', { values: { [PUMPS]: 1 } });
  alarms.addWarning('offlineMode', 'Offline', '', undefined, true);
  alarms.addWarning('offlineMode', 'Offline again', '');
  alarms.addInfo('offlineMode', 'Offline still', '');
  alarms.start();
  alarms.addInfo('hint', 'Hint', '');
  await wait(5000);
  expect(titles()).toEqual(['danger: Dosing pump 1', 'warning: Offline', 'info: Hint']);
  alarms.stop();
  expect(titles()).toEqual(['warning: Offline']);
  alarms.removeAlert('offlineMode');
  expect(titles()).toEqual([]);
});
