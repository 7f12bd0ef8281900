import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { busDevices } from '@simulator/features/bus-devices';
import { sensors } from '@simulator/features/sensors';
import { TOUCH_DISPLAY } from '@simulator/fleet-bus';
import { map } from 'rxjs';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import type { MedrixTouchPara } from './touch-display-codes';
import { touchDisplayOf } from './touch-display.provider';

const FIRST = CODES.CODE_MEDRIX4_MXB_SPECIALCODES_START;

async function connected(firmwareVersion = 105) {
  const features = [sensors, busDevices([{ ...TOUCH_DISPLAY, firmwareVersion }])];
  const { device, simulated, outcome, result, wait } = await connect('Medrix4', { features });
  const displays = touchDisplayOf(device);
  const read = () => outcome(displays.read({ resourceIndex: 0 }, 'all'), 30);
  /** What the display gets, by its own numbers. */
  const save = async (display: MedrixTouchPara, changes: Partial<MedrixTouchPara>) => {
    simulated.writes.length = 0;
    expect(await outcome(displays.write(display, changes))).toBe(true);
    return simulated.writes.filter(({ code }) => code >= FIRST).map(({ code, value }) => [code - FIRST, value]);
  };
  return { displays, simulated, outcome, result, wait, read, save };
}

it('saves each setting with its own code, and then shows what was set', async () => {
  const { read, save } = await connected();
  const edits: [Partial<MedrixTouchPara>, code: number, value: number][] = [
    [{ Theme: 7 }, 10, 7],
    [{ KeyBeep: true }, 20, 1],
    [{ Bright: 63 }, 21, 63],
    [{ Dark: 6 }, 22, 6],
    [{ StartTime: '2027-01-01T21:30:00+00:00' }, 23, 1290],
    [{ EndTime: '2027-01-01T06:15:00+00:00' }, 24, 375],
    [{ Alarmbeep: true }, 25, 1],
    [{ MeasInterval: 90 }, 30, 90],
    [{ UseCustomSettings: true }, 40, 1],
    [{ ChartGridColor: '#ff0000' }, 41, 0xf800],
    [{ ChartFontColor: '#000000' }, 42, 0],
    [{ ChartGraphColor: '#0000ff' }, 43, 0x1f],
    [{ MainFontColor: '#ffff00' }, 44, 0xffe0],
    [{ UnderButtonFontColor: '#00ff00' }, 45, 0x7e0],
    [{ InButtonFontColor: '#ff00ff' }, 46, 0xf81f],
    [{ RemoteBGColor: '#00ffff' }, 47, 0x7ff],
    [{ RemoteFGColor: '#000000' }, 48, 0],
    [{ UseUniColorBG: 1 }, 52, 1],
    [{ StandardBGColor: '#ffffff' }, 53, 0xffff],
    [{ MeasDataCount: 0 }, 2003, 0],
  ];
  let display = await read();
  const shown = (value: unknown) => (typeof value === 'string' ? value.replace(/.*T(\d\d:\d\d).*/, '$1') : value);
  for (const [changes, code, value] of edits) {
    const [field, set] = Object.entries(changes)[0]!;
    expect(shown(display[field as keyof MedrixTouchPara])).not.toBe(shown(set));
    expect(await save(display, changes)).toEqual([[code, value]]);
    display = await read();
    expect(shown(display[field as keyof MedrixTouchPara])).toBe(shown(set));
  }
});

it('is read in the time that its codes take', async () => {
  const { displays, outcome } = await connected();
  const start = Date.now();
  const read = displays
    .read({ resourceIndex: 0 }, 'all')
    .pipe(map(({ SensorRanges }) => [SensorRanges.length, Date.now() - start]));
  const [ranges, took] = await outcome(read, 30);
  expect(ranges).toBe(6);
  expect(took).toBeLessThan(14_500);
});

it('saves the range of the sensor that was edited alone', async () => {
  const { read, save } = await connected();
  const display = await read();
  const ends = display.SensorRanges.map(({ TouchMin, TouchMax }) => [TouchMin, TouchMax]);
  expect(ends).toEqual([[0, 100], [25, 100], ...ends.slice(2).map(() => [0, 100])]);
  const SensorRanges = display.SensorRanges.map((range, i) => (i === 1 ? { ...range, TouchMax: 80 } : range));
  expect(await save(display, { SensorRanges })).toEqual([[61, 25 * 256 + 80]]);
  expect((await read()).SensorRanges).toEqual(SensorRanges);
});

it.each([
  [101, null, 0],
  [104, 0, 0],
  [105, 0, 6],
])('shows of a display with firmware %i what it has', async (firmware, UseUniColorBG, ranges) => {
  const { read } = await connected(firmware);
  const display = await read();
  expect(display).toMatchObject({ Theme: 3, UseUniColorBG });
  expect(display.SensorRanges).toHaveLength(ranges);
});

it('deletes its measurements after a silence in which it has stored one more: that is nobody else', async () => {
  const { displays, simulated, result, wait, read } = await connected();
  const display = await read();
  simulated.faults.silent = true;
  const saved = result(displays.save(display, { MeasDataCount: 0, KeyBeep: true }));
  await wait(60_000);
  simulated.faults.silent = false;
  expect(await saved).toBe(true);
  expect(await read()).toMatchObject({ MeasDataCount: 0, KeyBeep: true });
});
