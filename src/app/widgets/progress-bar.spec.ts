import { expect, it } from 'vitest';
import { levelState } from './progress-bar';

it('warns before a level reaches its threshold, counting down or up', () => {
  const unset = { max: 100, minimum: NaN, maximum: NaN, warning: NaN, warningFaktor: NaN };
  const down = [25, 15, 10].map((level) => levelState(level, { ...unset, minimum: 10, warningFaktor: 2 }));
  const up = [75, 85, 90].map((level) => levelState(level, { ...unset, maximum: 90, warningFaktor: 2 }));
  expect([down, up]).toEqual([
    ['good', 'warning', 'alarm'],
    ['good', 'warning', 'alarm'],
  ]);
  const large = { ...unset, max: 1000, maximum: 400, warningFaktor: 2 };
  expect([0, 399, 400].map((level) => levelState(level, large))).toEqual(['good', 'good', 'alarm']);
  expect([levelState(5, unset), levelState(5, { ...unset, minimum: 0 })]).toEqual(['', 'good']);
});
