import { expect, it } from 'vitest';
import type { IlluminationTimePoint } from './illumination-model';
import { curveOf, entriesOf, hasOverlap, isFull, movedTo, shifted, slotsOf, sorted } from './illumination-times';

/** "8:30" in minutes. */
const minutes = (text: string) => text.split(':').reduce((sum, part) => 60 * sum + Number(part), 0);
const day = (text: string, Dimmable = true) => ({
  Dimmable,
  IlluminationTimes: text
    .split(' ')
    .filter(Boolean)
    .map((time): IlluminationTimePoint => ({ time: minutes(time), brightness: 50 })),
});
const times = (slots: readonly IlluminationTimePoint[]) =>
  slots.map(({ time }) => `${Math.floor(time / 60)}:${`${time % 60}`.padStart(2, '0')}`).join(' ');

it.each([
  [true, '', false],
  [true, '08:00 12:00 20:00', false],
  [true, '08:00 08:00', true],
  [false, '22:00 06:00', false],
  [false, '08:00 12:00 12:00 13:00', true],
  [false, '08:00 08:00', true],
  [false, '22:00 02:00 01:00 03:00', true],
  // The last one has no end.
  [false, '08:00 12:00 06:00', false],
])('dimmable %s, %s: overlaps: %s', (dimmable, text, expected) => {
  expect(hasOverlap(day(text, dimmable))).toBe(expected);
});

it('keeps the day in order when all of it is shifted across midnight', () => {
  expect(times(shifted(day('08:00 12:00 20:00'), 360))).toBe('2:00 14:00 18:00');
  expect(times(shifted(day('00:30 23:00'), -60))).toBe('22:00 23:30');
  expect(times(shifted(day('12:00 13:00 20:00 06:00', false), 300))).toBe('1:00 11:00 17:00 18:00');
});

it('counts a period as two, and leaves only the last one without an end', () => {
  const periods = (count: number) =>
    day(
      Array(2 * count)
        .fill('1:00')
        .join(' '),
      false,
    );
  expect([isFull(periods(5), 12), isFull(periods(6), 12), isFull(day('1:00', false), 2)]).toEqual([false, true, true]);
  expect(times(sorted(day('07:00 09:00 18:00 20:00 05:00', false)))).toBe('7:00 9:00 18:00 20:00 5:00');
});

it('moves what a finger has taken, and gives an end only to what has been given one', () => {
  const entries = entriesOf(day('07:00 09:00 18:00', false));
  const [first, open] = curveOf(entries);
  expect(open).toMatchObject({ at: 1080, until: 420 });
  const after = (index: number, entry: object) =>
    times(slotsOf(entries.with(index, movedTo(entries, index, { ...curveOf(entries)[index]!, ...entry }))));
  expect(after(0, { ...first, until: 600 })).toBe('7:00 10:00 18:00');
  expect(after(1, { at: 1140 })).toBe('7:00 9:00 19:00');
  expect(after(1, { until: 60 })).toBe('7:00 9:00 18:00 1:00');
});
