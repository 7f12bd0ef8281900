import type { Verdict } from './verdict';

/** Between these a reading is well; both ends belong to it. */
export interface Range {
  readonly from: number;
  readonly to: number;
}

const ALARM = '#E15959';
const GOOD = '#AEE159';

/** The thresholds of a gauge that begins at `min`. Limits that leave no room between them mark nothing as good. */
export function thresholdsOf({ from, to }: Range, min: number): Record<string, string> {
  const start = Math.max(min, from);
  return start > to ? { [min]: ALARM } : { [min]: ALARM, [start]: GOOD, [Number((to + 0.001).toFixed(6))]: ALARM };
}

export const verdictWithin = (value: number, { from, to }: Range): Verdict =>
  value < from ? 'low' : value > to ? 'high' : 'good';
