/*
 * Checks the ordering, shortening and moving of intervals with short texts in place of full
 * records. The helper sets() turns such a text into records behind a standard set, and told()
 * turns the result back, so that each case reads as before and after.
 */
import { expect, it } from 'vitest';
import { curveOf, moved, reordered, sortIntervals } from './intervals';
import { clockText, type CurrentPumpGroupParaSet, EMPTY_SET } from './stream-group-model';

/** "8:30" as the record holds it. */
const time = (text: string) => {
  const [hours = 0, minutes = 0] = text.split(':').map(Number);
  return clockText(3600 * hours + 60 * minutes);
};
/** "A 8:00-12:00 T" are an interval by time, and one by a timer. */
const sets = (text: string): CurrentPumpGroupParaSet[] => [
  { ...EMPTY_SET, Mode: 1 },
  ...text.split(', ').map((interval) => {
    // "A 8:00-12:00" splits into three parts; "T" gives only a name, and so becomes an interval by
    // timer.
    const [description = '', start = '', end = ''] = interval.split(/[ -]/);
    const set = { ...EMPTY_SET, description, Mode: 1 };
    return start ? { ...set, Start: time(start), End: time(end) } : { ...set, ActivationMode: 1 };
  }),
];
/**
 * Characters 11 to 15 are hours and minutes; "08:00" becomes "8:00".
 */
const short = (text: string) => text.slice(11, 16).replace(/^0/, '');
const told = (all: readonly CurrentPumpGroupParaSet[]) =>
  all
    .slice(1)
    .map(({ description, Start: start, End: end, ActivationMode: mode }) =>
      mode ? description : `${description} ${short(start)}-${short(end)}`,
    )
    .join(', ');

// Over midnight the first interval is the next one: B from 22:00 has 600 minutes until 8:00 but
// would last 660, so it is cut.
it.each([
  [
    'A 8:00-12:00, B 10:00-14:00, T, C 22:00-02:00, D 23:00-23:30',
    'T, A 8:00-10:00, B 10:00-14:00, C 22:00-23:00, D 23:00-23:30',
  ],
  ['A 18:00-0:00, B 20:00-21:00, C 22:00-23:00', 'A 18:00-20:00, B 20:00-21:00, C 22:00-23:00'],
  ['A 8:00-12:00, B 22:00-9:00', 'A 8:00-12:00, B 22:00-8:00'],
  ['A 8:00-12:00, B 8:00-9:00', 'A 8:00-8:00, B 8:00-9:00'],
  ['A 18:00-0:00', 'A 18:00-0:00'],
  ['T, S, A 12:00-12:00', 'T, S, A 12:00-12:00'],
])('sorts %s', (before, after) => {
  expect(told(sortIntervals(sets(before)))).toBe(after);
});

it('moves intervals without times among their own places', () => {
  // The places without times are 2, 3 and 5. Moving the first of them to the end gives S, U, T
  // there, while A and B stay.
  const all = sets('A 8:00-9:00, T, S, B 10:00-11:00, U');
  expect(told(reordered(all, 0, 2))).toBe('A 8:00-9:00, S, U, B 10:00-11:00, T');
});

it('takes over what a finger has moved, also the end of an interval that was a line', () => {
  // T isn't on the chart, so A has index 1 there but place 2 among the sets.
  const all = sets('T, A 8:00-12:00, B 13:00-13:00');
  const entry = (index: number, change: object) => ({ ...curveOf(all)[index]!, ...change });
  expect(told(moved(all, 1, entry(1, { until: 900 })))).toBe('T, A 8:00-13:00, B 13:00-13:00');
  expect(told(moved(all, 1, entry(1, { until: 0 })))).toBe('T, A 8:00-13:00, B 13:00-13:00');
  // B is drawn until minute 781, one past its end. As that hasn't changed, its end stays 13:00.
  expect(told(moved(all, 2, entry(2, { at: 750 })))).toBe('T, A 8:00-12:00, B 12:30-13:00');
  expect(moved(all, 0, entry(0, { value: 40 }))[0]).toMatchObject({ WaveIntensity: 40, Start: '' });
});
