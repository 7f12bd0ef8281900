import type { SchemaPathTree } from '@angular/forms/signals';
import { withinDates } from '@app/forms';
import { DeviceTime } from '@core/model/device-time';
import type { Period } from '@core/model/logbook-readings';

const DAY = 86_400;

/** What a chart shows. */
export interface ChartChoice {
  /** Whole days by the tank's wall clock. */
  readonly period: Period;
  readonly compares: readonly number[];
  /** Of a device with several sources: those that are drawn. */
  readonly sources: readonly number[];
}

/** A period as people enter it, by its first and last day. */
export interface DateRange {
  readonly from: string;
  readonly to: string;
}

export const rangeOf = ({ from, to }: Period): DateRange => ({
  from: DeviceTime.unixToIso8601(from, 0),
  to: DeviceTime.unixToIso8601(to, 0),
});

export function periodOf({ from, to }: DateRange): Period {
  const startOf = (text: string) => Math.floor(DeviceTime.wallClock(text) / DAY) * DAY;
  return { from: startOf(from), to: startOf(to) + DAY - 1 };
}

/** No range ends before it begins. */
export function rangeRules(
  row: SchemaPathTree<DateRange>,
  range: () => DateRange,
  { dateMin, dateMax }: { readonly dateMin: string; readonly dateMax: string },
): void {
  withinDates(row.from, () => ({ min: dateMin, max: dateMax }));
  withinDates(row.to, () => ({ min: range().from.slice(0, 10), max: dateMax }));
}
