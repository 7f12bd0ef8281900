// @vitest-environment node

import { CONSTANTS } from '@core/model/constants';
import { firmwareFile } from '@simulator/firmware-file';
import { expect, it } from 'vitest';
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
