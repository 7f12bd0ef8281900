import { type LogbookMeasurementValue, RecordState } from './logbook-records';

const COLUMNS = ['ID', 'Timestamp', 'Value1', 'Value2', 'Value3', 'Details', 'LastModified'] as const;
type Column = (typeof COLUMNS)[number];

/** From one time to another, both included, in seconds. */
export interface Period {
  readonly from: number;
  readonly to: number;
}

/**
 * Entries of one source in the order of time. Months of readings are 50,000 entries: as columns of numbers they take moments
 * where records would take seconds. What an entry lacks is not a number.
 */
export interface Readings extends Readonly<Record<Column, Float64Array>> {
  /** What few entries have beside the columns, by their ids. */
  readonly others: ReadonlyMap<number, Partial<LogbookMeasurementValue>>;
}

/** What the app has added for its screens follows from the rest. */
const LEFT_OUT = [...COLUMNS, 'SourceID', 'time_ISO8601', 'extendedPara', 'floatValue1', 'floatValue2', 'floatValue3'];

export function readingsOf(values: readonly LogbookMeasurementValue[]): Readings {
  const column = (name: Column) => Float64Array.from(values, (value) => value[name] ?? NaN);
  const others = new Map<number, Partial<LogbookMeasurementValue>>();
  for (const value of values) {
    const rest = Object.entries(value).filter(([name, member]) => member && !LEFT_OUT.includes(name));
    if (rest.length) others.set(value.ID!, Object.fromEntries(rest));
  }
  return inOrder({ ...(Object.fromEntries(COLUMNS.map((name) => [name, column(name)])) as Columns), others });
}

export const NO_READINGS = readingsOf([]);

/** What a worker or the page may hand over to the other, and then no longer has: copies of months would take long. */
export const buffersOf = (readings: Readings): ArrayBufferLike[] =>
  readings.ID.length ? COLUMNS.map((name) => readings[name].buffer) : [];

/** One entry as the cloud keeps it. */
export function readingAt(readings: Readings, index: number, SourceID: number): LogbookMeasurementValue {
  const known = COLUMNS.map((name) => [name, readings[name][index]!]).filter(([, value]) => !Number.isNaN(value));
  const numbers = Object.fromEntries(known) as { ID: number; Timestamp: number };
  return { SourceID, Value4: 0, Comment: '', ...numbers, ...readings.others.get(numbers.ID) };
}

/** The place of the first of these times that isn't before the given one. */
export function placeOf(times: Float64Array, time: number): number {
  let [low, high] = [0, times.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (times[middle]! < time) low = middle + 1;
    else high = middle;
  }
  return low;
}

export function readingsWithin(readings: Readings, { from, to }: Period): Readings {
  const [first, end] = [placeOf(readings.Timestamp, from), placeOf(readings.Timestamp, to + 1)];
  if (end - first === readings.ID.length) return readings;
  return withColumns(readings, (column) => column.slice(first, end));
}

/** With the changes in place of what they have changed, and without what they have removed. */
export function withChanges(readings: Readings, changes: Readings): Readings {
  if (!changes.ID.length) return readings;
  const isRemoved = (id: number) => changes.others.get(id)?.Status === RecordState.Removed;
  const added = filtered(changes, (id) => !isRemoved(id));
  if (!readings.ID.length) return added;
  const changed = new Set(changes.ID);
  const unchanged = [...readings.others].filter(([id]) => !changed.has(id));
  const others = new Map([...unchanged, ...changes.others]);
  const kept = filtered(readings, (id) => !changed.has(id));
  return inOrder(joined([kept, added], others));
}

export function joined(
  parts: readonly Readings[],
  others = new Map(parts.flatMap((part) => [...part.others])),
): Readings {
  const filled = parts.filter(({ ID }) => ID.length);
  if (filled.length === 1) return { ...filled[0]!, others };
  const column = (name: Column) => {
    const whole = new Float64Array(parts.reduce((length, part) => length + part[name].length, 0));
    let place = 0;
    for (const part of parts) {
      whole.set(part[name], place);
      place += part[name].length;
    }
    return whole;
  };
  return { ...(Object.fromEntries(COLUMNS.map((name) => [name, column(name)])) as Columns), others };
}

type Columns = Record<Column, Float64Array>;

function withColumns(readings: Readings, change: (column: Float64Array) => Float64Array): Readings {
  const columns = Object.fromEntries(COLUMNS.map((name) => [name, change(readings[name])])) as Columns;
  return { ...columns, others: readings.others };
}

function filtered(readings: Readings, isKept: (id: number) => boolean): Readings {
  const places: number[] = [];
  readings.ID.forEach((id, place) => isKept(id) && places.push(place));
  return places.length === readings.ID.length ? readings : ofPlaces(readings, places);
}

/** Entries of the same time are in the order of their ids. */
function inOrder(readings: Readings): Readings {
  const { ID, Timestamp } = readings;
  const isBefore = (one: number, other: number) =>
    Timestamp[one]! < Timestamp[other]! || (Timestamp[one] === Timestamp[other] && ID[one]! <= ID[other]!);
  if (ID.every((_, place) => !place || isBefore(place - 1, place))) return readings;
  const places = Uint32Array.from(ID.keys()).sort((one, other) => (isBefore(one, other) ? -1 : 1));
  return ofPlaces(readings, places);
}

function ofPlaces(readings: Readings, places: ArrayLike<number>): Readings {
  return withColumns(readings, (column) => {
    const taken = new Float64Array(places.length);
    // `Float64Array.from` takes thirty times as long.
    for (let i = 0; i < places.length; i++) taken[i] = column[places[i]!]!;
    return taken;
  });
}
