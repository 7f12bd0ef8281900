import { expect, it } from 'vitest';
import { turned, wheelsOf, type WheelFormat } from './wheels';

it.each<[WheelFormat, text: string, wheel: number, value: number, result: string, min?: string, max?: string]>([
  ['HH:mm', '21:05', 0, 7, '07:05'],
  ['HH:mm:ss', '00:00:30', 0, 1, '01:00:00', '00:00:05', '01:00:00'],
  ['HH:mm:ss', '00:01:30', 1, 0, '00:00:45', '00:00:45', '01:00:00'],
  ['MM-DD', '03-31', 0, 2, '02-29'],
  ['YYYY-MM-DD', '2028-02-29', 0, 2027, '2027-02-28'],
  ['YYYY-MM-DD', '2027-01-31', 0, 2000, '2000-03-01', '2000-03-01', '2099-12-31'],
])('%s: %s, wheel %i turned to %i, gives %s', (format, text, wheel, value, result, min, max) => {
  expect(turned(format, text, wheel, value, min, max)).toBe(result);
});

it('offers only hours within the limits, and only days that the month has', () => {
  expect(wheelsOf('HH:mm', '09:30', '08:15', '10:00')[0]!.options).toEqual([8, 9, 10]);
  expect(wheelsOf('MM-DD', '02-29')[1]!.options.at(-1)).toBe(29);
});
