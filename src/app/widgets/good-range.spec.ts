import { expect, it } from 'vitest';
import { thresholdsOf, verdictWithin } from './good-range';

const [good, alarm] = ['#AEE159', '#E15959'];

it.each([
  ['within the scale', { from: 7, to: 9.5 }, 0, { 0: alarm, 7: good, 9.501: alarm }],
  ['from below the scale on', { from: 150, to: 460 }, 200, { 200: good, 460.001: alarm }],
  ['nowhere on the scale', { from: 0, to: 0 }, 200, { 200: alarm }],
  ['nowhere between exchanged limits', { from: 9.5, to: 7 }, 0, { 0: alarm }],
])('marks what is good %s', (_, range, min, thresholds) => {
  expect(thresholdsOf(range, min)).toEqual(thresholds);
});

it('takes both ends of the range for good', () => {
  const verdicts = [6.9, 7, 9.5, 9.6].map((value) => verdictWithin(value, { from: 7, to: 9.5 }));
  expect(verdicts).toEqual(['low', 'good', 'good', 'high']);
});
