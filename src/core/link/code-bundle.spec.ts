// @vitest-environment node

import { CodeParaType, codesParas } from '@core/model/codes/codes-paras';
import { RGBColor } from '@core/model/rgb-color';
import { expect, it, vi } from 'vitest';
import { connectController } from '../../../tests/connected-device';
import { CodeBundle, type CodeParaPropertyPair } from './code-bundle';
import { CodeParaOption, selectFor, valueFromDevice } from './code-values';
import type { ParaValue } from './para-value';

const { INTEGER, INTEGER_UNSIGNED, STRING, FUNCTION } = CodeParaType;
const { None, Boolean, Time, Date: Day, Color, Color32RGB, Concat, ActivityState, NoEnquiry } = CodeParaOption;

const today = new Date().toLocaleDateString('sv');

it.each([
  ['a scaled number', INTEGER, None, 2, 1234, 12.34],
  ['a negative number', INTEGER, None, 0, -1, -1],
  ['an unsigned number', INTEGER_UNSIGNED, None, 0, 4294967295, 4294967295],
  ['a switch', INTEGER, Boolean, 0, 1, true],
  ['a time', INTEGER, Time, 0, 90, expect.stringMatching(`^${today}T01:30:00[+-]\\d\\d:\\d\\d$`)],
  ['a date', INTEGER, Day, 0, 30, '2000-01-31T00:00:00Z'],
  ['a colour', INTEGER, Color, 0, 0xf800, new RGBColor([255, 0, 0])],
  ['a 32-bit colour', INTEGER, Color32RGB, 0, 0xff0001, expect.objectContaining({ Red: 255, Green: 0, Blue: 1 })],
])('turns %s into the value of a record and back', (_, Type, option, Precision, raw, value) => {
  const paras = codesParas(5, { Type, Precision });
  const read = valueFromDevice({ code: 5, data: raw | 0, dataUnsigned: raw >>> 0 }, paras, option);
  expect(read).toEqual(value);
  expect(selectFor(read, paras, option)).toEqual({ code: 5, data: raw });
});

it.each([
  ['a time', Time, '2027-07-01T07:30:59+11:00', 450],
  ['a date', Day, '2000-01-31T23:00:00+02:00', 30],
])('writes %s as it stands in its own offset', (_, option, text, data) => {
  expect(selectFor(text, codesParas(5), option)).toEqual({ code: 5, data });
});

interface View {
  name?: ParaValue<string>;
  limit?: ParaValue<number>;
  old?: ParaValue<number>;
  live?: ParaValue<number>;
  start?: () => unknown;
}

const text = (code: number) => codesParas(code, { Type: STRING, Max: 3 });
const PAIRS: CodeParaPropertyPair<View>[] = [
  { CodesParas: text(100), Property: 'name' },
  { CodesParas: text(101), Property: 'name', Option: Concat },
  { CodesParas: codesParas(102, { Precision: 1 }), Property: 'limit' },
  { CodesParas: codesParas(103, { MaxFirmware: 752 }), Property: 'old' },
  { CodesParas: codesParas(104), Property: 'live', Option: ActivityState | NoEnquiry },
  { CodesParas: codesParas(105, { Type: FUNCTION }), Property: 'start', CommandValue: 4 },
];

it('reads, writes and follows a record', async () => {
  const values = { 100: 'abc', 101: 'de', 102: 55, 103: 1, 104: 9, 105: 0 };
  const { device, simulated } = await connectController(2, { values });
  const { faults } = simulated;
  const bundle = new CodeBundle<View>(device).AddCodesForEnquiryAndSelect(PAIRS);
  const view: View = {};
  const happened = vi.fn();
  const wait = () => vi.advanceTimersByTimeAsync(300);

  bundle.EnqueueCodesForEnquiry(0, view).subscribe();
  await wait();
  expect(view).toEqual({
    name: { Value: 'abcde', Paras: expect.objectContaining({ Max: 6 }) },
    limit: { Value: 5.5, Paras: expect.anything() },
    start: expect.any(Function),
  });

  // Half a name is none.
  faults.refuse = new Set([101]);
  simulated.set(100, 'xyz');
  bundle.EnqueueCodesForEnquiry(0, view).subscribe(happened);
  await wait();
  expect(happened).toHaveBeenCalledOnce();
  expect(view.name!.Value).toBe('abcde');

  view.name!.Value = 'fghijkl';
  view.limit!.Value = 0;
  const save = () => bundle.EnqueueCodesForSelect(view).subscribe({ next: happened, error: () => happened('failed') });
  save();
  await wait();
  expect(happened).toHaveBeenLastCalledWith('failed');
  faults.refuse = new Set();
  save();
  await wait();
  expect(happened).toHaveBeenLastCalledWith(true);
  expect([100, 101, 102].map((code) => simulated.get(code))).toEqual(['fgh', 'ijk', 0]);

  bundle.ConnectActivityStates(100, view).subscribe();
  (view.start!() as ReturnType<typeof bundle.EnqueueCodesForSelect>).subscribe();
  await wait();
  expect([view.live?.Value, simulated.get(105)]).toEqual([9, 4]);
});
