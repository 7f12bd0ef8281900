import { expect, it } from 'vitest';
import { EMPTY_TIMER, TIMER_SWITCHMODE, type TimerPara } from './timer-model';
import { entriesOf, hasOverlap, isFull, replaceEntry } from './timer-times';

const { NORMAL, SHORT, MANUDOSING, STARTEVENT, CYCLIC, FEEDER } = TIMER_SWITCHMODE;

/** "08:00" in minutes; other numbers stay. */
const number = (text: string) => text.split(':').reduce((sum, part) => 60 * sum + Number(part), 0);
const times = (plan: string) =>
  plan.split(' ').flatMap((slot) => {
    const [Start = 0, End_Duration = 0] = slot.split('-').map(number);
    return slot ? [{ Start, End_Duration }] : [];
  });
const timer = (switchMode: TIMER_SWITCHMODE, plan: string): TimerPara => ({
  ...EMPTY_TIMER,
  switchMode,
  Switchtimes: times(plan),
});

it.each([
  [NORMAL, '', false],
  [NORMAL, '08:00-08:00', true],
  [NORMAL, '20:00-07:00', false],
  [NORMAL, '02:00-06:00 22:00-02:00', true],
  [NORMAL, '02:00-06:00 22:00-01:59', false],
  [NORMAL, '08:00-09:00 09:00-10:00', true],
  [SHORT, '10:00-600 10:10-5', true],
  [SHORT, '10:00-599 10:10-5', false],
  [STARTEVENT, '10:00 10:00', true],
  [STARTEVENT, '10:00 10:01', false],
  [MANUDOSING, '10:00-999 10:01-999', false],
  [FEEDER, '08:00-2 08:00-3', true],
  [CYCLIC, '5-5 5-5', false],
])('mode %i, %s: runs into each other: %s', (mode, plan, expected) => {
  expect(hasOverlap(timer(mode, plan))).toBe(expected);
});

it('keeps the plan in order, whatever is added, changed or deleted', () => {
  const evening = timer(NORMAL, '08:00-09:00 20:00-21:00');
  const [first, second] = entriesOf(evening);
  expect(replaceEntry(evening, [], times('10:00-11:00'))).toEqual(times('08:00-09:00 10:00-11:00 20:00-21:00'));
  expect(replaceEntry(evening, first!, times('22:00-23:00'))).toEqual(times('20:00-21:00 22:00-23:00'));
  expect(replaceEntry(evening, second!, [])).toEqual(times('08:00-09:00'));
  // What is edited has gone meanwhile: nothing else goes in its place.
  expect(replaceEntry(evening, times('08:00-09:00'), [])).toBe(evening.Switchtimes);

  const cycles = timer(CYCLIC, '9-9 8-8 7-7 6-6');
  expect(replaceEntry(cycles, entriesOf(cycles)[0]!, [])).toEqual(times('7-7 6-6'));
  expect(replaceEntry(cycles, [], times('1-1 2-2'))).toEqual(times('9-9 8-8 7-7 6-6 1-1 2-2'));
});

it('has room for 8 times, or half as many cycles', () => {
  const plan = (count: number) => Array.from({ length: count }, (_, i) => `${i}-1`).join(' ');
  expect([7, 8].map((count) => isFull(timer(NORMAL, plan(count))))).toEqual([false, true]);
  expect([6, 8].map((count) => isFull(timer(CYCLIC, plan(count))))).toEqual([false, true]);
});
