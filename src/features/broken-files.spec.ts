// @vitest-environment node

import { CONSTANTS } from '@core/model/constants';
import { firmwareFile } from '@simulator/firmware-file';
import { expect, it } from 'vitest';
import {
  checkFileContainsSensorData,
  checkFileContainsSettings,
  isDefinition,
  readAllParasFromFile,
} from './backup/parameter-file';
import { probesIn } from './backup/sensor-data';
import { firmwareForBus, firmwareForModel } from './firmware/fitting-firmware';

const [POWER_BAR, FOR_POWER_BARS, FOR_MEDRIX_4] = [2, 'MXBFILE-06', 'MXBFILE-13'];
const { DEVICEMODEL_MEDRIX4, DEVICEMODEL_LIRRAKQ8, DEVICEMODEL_VUDARORUVE3 } = CONSTANTS;

/** Each place that reads firmware, with the name in the header of a file for it. */
const FIRMWARE = [
  ['a power bar', (text: string) => firmwareForBus(POWER_BAR, text), FOR_POWER_BARS],
  ['a Medrix 4', (text: string) => firmwareForModel(DEVICEMODEL_MEDRIX4, text), FOR_MEDRIX_4],
  ['a KQ8', (text: string) => firmwareForModel(DEVICEMODEL_LIRRAKQ8, text), 'LUMINAIRE'],
  ['a Dodev 3', (text: string) => firmwareForModel(DEVICEMODEL_VUDARORUVE3, text), 'DOSER'],
] as const;

it.each(FIRMWARE)('%s gets whole firmware of its own, and nothing else', async (_, read, name) => {
  const whole = firmwareFile(name, 109, 2);
  const lines = whole.trimEnd().split('\r\n');
  const outcome = (text: string) =>
    read(text).then(
      () => 'taken',
      ({ fault }) => fault,
    );
  expect(await outcome(whole)).toBe('taken');
  // Without the last line end it is still whole.
  for (let length = 0; length < whole.length - 2; length++)
    expect(await outcome(whole.slice(0, length)), `cut after ${length}`).toBe('INCOMPLETE');
  const others = {
    'a header alone': lines[0]!,
    'a header and an end': [lines[0], lines.at(-1)].join('\n'),
    'two files in one': whole + whole,
    'a web page': '<!doctype html><title>Sorry</title>',
  };
  for (const [what, text] of Object.entries(others)) expect(await outcome(text), what).toBe('INCOMPLETE');
  const foreign = name === FOR_POWER_BARS ? FOR_MEDRIX_4 : FOR_POWER_BARS;
  expect(await outcome(firmwareFile(foreign, 109, 8))).toBe('OTHER_DEVICE');
});

it('refuses firmware with which a device on the bus would never start', async () => {
  const withoutStart = firmwareFile(FOR_POWER_BARS, 109, 8).replace(/^S2..FFFFDC.*\r\n/m, '');
  await expect(firmwareForBus(POWER_BAR, withoutStart)).rejects.toMatchObject({ fault: 'INCOMPLETE' });
});

const HEAD = '0, "CODE_SOFTWAREVERSION", 753\n2, "CODE_PRODUCTID", 23\n';
const BACKUPS = {
  settings: `${HEAD}17, "A", 2550\n100, "B", "5\" pump, left"\n200, "C", {1, 20, 255}\n65002, "CODE_MYQUARV_SECURITYKEY", 77\n`,
  'sensor data': `${HEAD}6, "CODE_SERIALNUMBER", 12185001\n17, "CODE_SENSORPARA0ITEM7", 2550\nPROBES, 0=1 1=2\n`,
};

it.each(Object.entries(BACKUPS))('takes no value from a backup of %s that is cut in it', (_, whole) => {
  const isTaken = (text: string) => checkFileContainsSettings(text) || checkFileContainsSensorData(text);
  const records = readAllParasFromFile(whole);
  expect(isTaken(whole)).toBe(true);
  for (let length = 0; length < whole.length; length++) {
    const cut = whole.slice(0, length);
    if (!isTaken(cut)) continue;
    expect(records, `cut after ${length}`).toEqual(expect.arrayContaining(readAllParasFromFile(cut)));
    // Then people are asked which nominal values fit.
    expect(probesIn(cut)).toBeUndefined();
  }
  for (const foreign of ['', '<html></html>', firmwareFile(FOR_MEDRIX_4, 754, 2), whole.replace('0, "', '1, "')])
    expect([isTaken(foreign), isDefinition(foreign)]).toEqual([false, false]);
});

it('takes no older sensor data without their end', () => {
  const whole = `${HEAD}6, "CODE_SERIALNUMBER", 12185001
17, "CODE_SENSORPARA0ITEM7", 2550
43, "CODE_SENSORPARA1ITEM7", 820
10005, "CODE_SENSORPARA0_OHM0", 300
10019, "CODE_SENSORPARA1_OHM1", 200\n`;
  const taken = Array.from({ length: whole.length + 1 }, (_, length) => whole.slice(0, length)).filter(
    checkFileContainsSensorData,
  );
  expect(taken).toEqual([whole]);
});

it('makes no more of a definition than a device has codes', () => {
  const sizes = ['BLOCKSIZE = 0', 'BLOCKCOUNT = 5000000', 'BANKCOUNT = 66'];
  const text = ['[STARTBLOCK]', ...sizes, ...Array(50).fill('0, A, 0'), '[ENDBLOCK]'].join('\n');
  const begin = performance.now();
  expect([isDefinition(text), readAllParasFromFile(text).length]).toEqual([false, 50]);
  expect(performance.now() - begin).toBeLessThan(5000);
});
