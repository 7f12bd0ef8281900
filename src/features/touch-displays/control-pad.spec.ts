/*
 * Runs the control pad's reads and writes against a simulated Medrix4 controller. connected()
 * wires up the device and gives each test three helpers: read fetches the whole pad afresh, save
 * returns the codes that a change wrote, and set puts a raw value into the simulator. The tests
 * cover single settings, the brightness scale and the sensor ranges, the last with two firmware
 * versions.
 */
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { nameOfCode } from '@core/model/codes/name-of-code';
import type { Parameter } from '@core/model/codes/parameter';
import { controlPad } from '@simulator/features/control-pad';
import { sensors } from '@simulator/features/sensors';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import type { QuarvControlPadPara } from './control-pad-codes';
import { controlPadOf } from './control-pad.provider';

async function connected(firmwareVersion = 753) {
  const { device, simulated, outcome } = await connect('Medrix4', { features: [sensors, controlPad], firmwareVersion });
  const pads = controlPadOf(device);
  const read = () => outcome(pads.read({ resourceIndex: 0 }, 'all', 'now'));
  const save = async (pad: QuarvControlPadPara, changes: Partial<QuarvControlPadPara>) => {
    // Emptied in place, so that the returned list holds the writes of this save and none from
    // before.
    simulated.writes.length = 0;
    expect(await outcome(pads.write(pad, changes))).toBe(true);
    return simulated.writes.map(({ code, value }) => `${nameOfCode(device.family, code)}: ${value}`);
  };
  const set = (parameter: Parameter, value: number) => simulated.set(codeOfParameter(device.family, parameter), value);
  return { read, save, set };
}

it('saves each setting with its own code, and then shows what was set', async () => {
  const { read, save } = await connected();
  // The order matters, as the edits add up in QCP_PROPS: 43013 less 32768 is 10245 once the alarm
  // sound is off too, theme 3 adds 4096, and dropping the picture takes 2048 away. Times are
  // minutes since midnight, so 21:30 is 21 * 60 + 30 = 1290.
  const edits: [Partial<QuarvControlPadPara>, write: string][] = [
    [{ KeySoundEnabled: false }, 'QCP_PROPS: 43013'],
    [{ AlarmSoundEnabled: false }, 'QCP_PROPS: 10245'],
    [{ SelectedTheme: 3 }, 'QCP_PROPS: 14341'],
    [{ UseBackgroundImage: false }, 'QCP_PROPS: 12293'],
    [{ Bright: 50 }, 'QCP_BRIGHT: 65'],
    [{ Dark: 0 }, 'QCP_DARK: 1'],
    [{ StartTime: '2027-01-01T21:30:00+00:00' }, 'QCP_DARKSTARTTIME: 1290'],
    [{ EndTime: '2027-01-01T06:15:00+00:00' }, 'QCP_DARKENDTIME: 375'],
    [{ ChangeTime: 20 }, 'QCP_CHANGETIME: 20'],
    [{ MainFontColor: '#0000ff' }, 'QCP_THEME_TEXTCOLOR: 255'],
    [{ ContainerBgColor: '#ff8000' }, 'QCP_THEME_CONTAINERBGCOLOR: 16744448'],
    [{ DisabledOrInactiveColor: '#ff0000' }, 'QCP_THEME_DISABLEDORINACTIVECOLOR: 16711680'],
    [{ ScreenBgTopColor: '#000001' }, 'QCP_THEME_SCREENBGTOPCOLOR: 1'],
    [{ ScreenBgBottomColor: '#000002' }, 'QCP_THEME_SCREENBGBOTTOMCOLOR: 2'],
    [{ ChartGraphColor: '#000003' }, 'QCP_THEME_CHARTRUNCOLOR: 3'],
  ];
  let pad = await read();
  // The date in a time is not compared, just hours and minutes. Texts without a time, such as
  // colours, pass unchanged.
  const shown = (value: unknown) => (typeof value === 'string' ? value.replace(/.*T(\d\d:\d\d).*/, '$1') : value);
  for (const [changes, write] of edits) {
    expect(await save(pad, changes)).toEqual([write]);
    // The next edit has to start from what is stored now, or it would bring back old bits of the
    // shared word.
    pad = await read();
    for (const [field, value] of Object.entries(changes))
      expect(shown(pad[field as keyof QuarvControlPadPara])).toBe(shown(value));
  }
});

it('keeps every percent of the brightness, and shows none below 0', async () => {
  const { read, set } = await connected();
  const shown = [];
  // The scale starts at step 1, so 0 would fall below 0 percent without a limit. Step 65 is 64 of
  // 127 parts, shown as 50.
  for (const step of [0, 1, 2, 4, 65, 127, 128]) {
    set('QCP_DARK', step);
    shown.push((await read()).Dark);
  }
  expect(shown).toEqual([0, 0, 1, 2, 50, 99, 100]);
});

it('saves the range of a sensor that was edited, and leaves the others alone', async () => {
  const { read, save } = await connected();
  const pad = await read();
  const steps = pad.SensorRanges.map(({ name, TouchMin, TouchMax }) => [name.at(-1), TouchMin, TouchMax]);
  expect(steps).toEqual([['1', 104, 160], ['1', 146, 255], ...['1', '1', '1', '2'].map((name) => [name, 0, 255])]);
  const SensorRanges = pad.SensorRanges.map((range, i) => (i === 1 ? { ...range, TouchMax: 200 } : range));
  // One write for six sensors. The lower end fills the high byte: 146 * 256 + 200 = 37576.
  expect(await save(pad, { SensorRanges })).toEqual([expect.stringMatching(/CHARTRANGE.*: 37576$/)]);
  expect((await read()).SensorRanges).toEqual(SensorRanges);

  const old = await connected(746);
  expect((await old.read()).SensorRanges).toEqual([]);
});
