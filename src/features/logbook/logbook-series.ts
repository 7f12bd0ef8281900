import { DeviceTime } from '@core/model/device-time';
import { type Period, placeOf, readingAt, type Readings } from '@core/model/logbook-readings';
import { DOSING_PUMP } from './category-types';
import {
  eventOf,
  getDisplayValue,
  type LogbookCategory,
  type LogbookEvent,
  shownColumn,
  typeOf,
} from './logbook-model';

/** The entries of a category, as charts and lists show them: records are made only of those that are on the screen. */
export interface LogbookSeries {
  readonly category: LogbookCategory;
  /** Seconds of the tank's wall clock, in their order. */
  readonly times: Float64Array;
  /** In the unit that is shown; not a number where there is none. */
  readonly values: Float64Array;
  /** Of doses: how many seconds each had run by its time. */
  readonly durations?: Float64Array;
  event(index: number): LogbookEvent;
}

export function seriesOfReadings(category: LogbookCategory, readings: Readings, utcOffset: number): LogbookSeries {
  const [column, scale] = shownColumn(category);
  const { Value } = typeOf(category).ChartOptions;
  const isDosing = category.SensorType === DOSING_PUMP;
  const own = readings[column];
  return {
    category,
    times: converted(readings.Timestamp, 1, utcOffset),
    values: Value === undefined ? converted(own, scale) : new Float64Array(own.length).fill(Value),
    ...(isDosing && { durations: converted(readings.Value3, 10 ** category.Precision3) }),
    event: (index) => eventOf(readingAt(readings, index, category.SourceID), category, utcOffset),
  };
}

/** With a function for each value, as `map` has it, this takes several times as long. */
function converted(column: Float64Array, scale: number, added = 0): Float64Array {
  const result = new Float64Array(column.length);
  for (let i = 0; i < column.length; i++) result[i] = column[i]! / scale + added;
  return result;
}

/** Of all entries those of one category. */
export function seriesOfEvents(category: LogbookCategory, events: readonly LogbookEvent[]): LogbookSeries {
  const { Value } = typeOf(category).ChartOptions;
  const own = events
    .filter(({ SourceID }) => SourceID === category.SourceID)
    .map((event) => ({ event, time: DeviceTime.wallClock(event.time_ISO8601) }))
    .sort((one, other) => one.time - other.time);
  return {
    category,
    times: Float64Array.from(own, ({ time }) => time),
    values: Float64Array.from(own, ({ event }) => Value ?? getDisplayValue(event, category) ?? NaN),
    event: (index) => own[index]!.event,
  };
}

/** All entries of a period, the latest first. */
export function* latestFirst(
  series: readonly LogbookSeries[],
  { from, to }: Period,
): Generator<{ series: LogbookSeries; index: number }> {
  const next = series.map(({ times }) => placeOf(times, to + 1) - 1);
  for (;;) {
    let latest = -1;
    next.forEach((index, i) => {
      const time = series[i]!.times[index] ?? -Infinity;
      if (time >= from && (latest < 0 || time > series[latest]!.times[next[latest]!]!)) latest = i;
    });
    if (latest < 0) return;
    yield { series: series[latest]!, index: next[latest]!-- };
  }
}

export interface Statistics {
  readonly min: number;
  readonly max: number;
  readonly average: number;
  readonly sum: number;
}

/** Nothing for less than two values. */
export function statisticsOf({ times, values }: LogbookSeries, { from, to }: Period): Statistics | undefined {
  let [count, sum, min, max] = [0, 0, Infinity, -Infinity];
  for (let i = placeOf(times, from); i < times.length && times[i]! <= to; i++) {
    const value = values[i]!;
    if (Number.isNaN(value)) continue;
    count++;
    sum += value;
    if (value < min) min = value;
    if (value > max) max = value;
  }
  return count < 2 ? undefined : { min, max, sum, average: sum / count };
}

/**
 * The places of the entries to draw in so many columns of pixels: of each column only the smallest and the largest, which looks
 * the same. The neighbours outside the span come along, for the lines to them.
 */
export function placesToDraw({ times, values }: LogbookSeries, { from, to }: Period, columns: number): number[] {
  const end = Math.min(times.length, placeOf(times, to + 1) + 1);
  const width = (to - from) / columns;
  const places: number[] = [];
  let place = Math.max(0, placeOf(times, from) - 1);
  while (place < end) {
    let [low, high] = [-1, -1];
    const column = Math.floor((times[place]! - from) / width);
    for (; place < end && Math.floor((times[place]! - from) / width) === column; place++) {
      const value = values[place]!;
      if (Number.isNaN(value)) continue;
      if (low < 0 || value < values[low]!) low = place;
      if (high < 0 || value > values[high]!) high = place;
    }
    if (low >= 0) places.push(Math.min(low, high));
    if (low !== high) places.push(Math.max(low, high));
  }
  return places;
}
