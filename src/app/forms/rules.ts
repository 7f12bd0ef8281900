import {
  createMetadataKey,
  disabled,
  hidden,
  max,
  maxLength,
  metadata,
  min,
  required,
  validate,
  type FieldContext,
  type SchemaPath,
} from '@angular/forms/signals';
import { isInteger, isValidHostname, isValidIp } from '@core/model/validation-predicates';
import { dateOf, timeOf } from './time-text';
import { tidy } from './unit';

export interface Limits {
  min: number;
  max: number;
  step?: number;
}

/** Times as "HH:mm" or "HH:mm:ss", or dates as "YYYY-MM-DD", both alike. */
export interface TimeLimits {
  min: string;
  max: string;
}

type Table<Name extends string> = Readonly<
  Record<`${Name}Min` | `${Name}Max`, number> & Partial<Record<`${Name}Step`, number>>
>;

/** Of a table of limits those of one setting: `speedMin`, `speedMax` and, where there is one, `speedStep`. */
export function limitsOf<Name extends string>(table: Table<Name>, name: Name): Limits {
  return { min: table[`${name}Min`], max: table[`${name}Max`], step: table[`${name}Step`] } as Limits;
}

/** The step of a number, for the row that shows it, where its rules name one. */
export const STEP = createMetadataKey<number | undefined>();

/** Of a whole form: something in it keeps its record from being saved, also from another tab. */
export const BLOCKED = createMetadataKey<boolean>();

/** The first and last time or date that a row may hold, for its picker. */
export const TIME_LIMITS = createMetadataKey<TimeLimits>();
export const DATE_LIMITS = createMetadataKey<TimeLimits>();

let conditional = true;

/** Makes a form in which every row is open, whatever the conditions below say: it tells which values the rules refuse. */
export function withAllRowsOpen<T>(make: () => T): T {
  conditional = false;
  try {
    return make();
  } finally {
    conditional = true;
  }
}

/** The rows can be edited only while the condition holds; until then they block no save. */
export function editableIf<T>(record: SchemaPath<T>, condition: (record: T) => boolean, rows: SchemaPath<unknown>[]) {
  if (!conditional) return;
  for (const row of rows) disabled(row, { when: ({ valueOf }) => !condition(valueOf(record)) });
}

/** The rows are shown only while the condition holds; until then they block no save. */
export function shownIf<T>(record: SchemaPath<T>, condition: (record: T) => boolean, rows: SchemaPath<unknown>[]) {
  if (!conditional) return;
  for (const row of rows) hidden(row, { when: ({ valueOf }) => !condition(valueOf(record)) });
}

/** A number is needed, within limits that may change with the device or the sensor type. */
export function within(row: SchemaPath<number | null>, limits: () => Limits): void {
  required(row);
  min(row, () => limits().min);
  max(row, () => limits().max);
  metadata(row, STEP, () => limits().step);
}

/** The number is at least so much above that of another row. An empty one sets no limit. */
export function above(row: SchemaPath<number | null>, other: SchemaPath<number | null>, distance = 0): void {
  min(row, ({ valueOf }) => neighbour(valueOf(other), distance));
}

/** The same the other way round. */
export function below(row: SchemaPath<number | null>, other: SchemaPath<number | null>, distance = 0): void {
  max(row, ({ valueOf }) => neighbour(valueOf(other), -distance));
}

/** What can't be read isn't a number either. */
const neighbour = (value: number | null, distance: number): number | undefined =>
  value === null || Number.isNaN(value) ? undefined : value + distance;

/**
 * The number is one of the steps that begin at its lower limit, as 4.01 is between 3.5 and 10 in steps of 0.01. Not for what a
 * device may hold between them.
 */
export function onStep(row: SchemaPath<number | null>, limits: () => Limits): void {
  validate(row, ({ value }) => {
    const { min, step = 1 } = limits();
    const steps = tidy(((value() ?? min) - min) / step);
    return Number.isNaN(steps) || isInteger(steps) ? undefined : { kind: 'step' };
  });
}

/** The number is another one than that of a row above it. */
export function differsFrom(row: SchemaPath<number | null>, other: SchemaPath<number | null>): void {
  validate(row, ({ value, valueOf }) => (value() === valueOf(other) ? { kind: 'same' } : undefined));
}

/** The number has no fraction. */
export function wholeNumber(row: SchemaPath<number | null>): void {
  validate(row, ({ value }) => (value() === null || isInteger(value()!) ? undefined : { kind: 'step' }));
}

/** A text that a device keeps: it knows the letters of Western Europe only. */
export function deviceText(row: SchemaPath<string>, max: () => number): void {
  maxLength(row, max);
  validate(row, ({ value }) => (/[^\u0000-\u00ff]/.test(value()) ? { kind: 'letters' } : undefined));
}

/**
 * A text of so many bytes, as the names and keys of networks are: some letters take several. An empty one is left to `required`.
 */
export function withinBytes<T>(record: SchemaPath<T>, row: SchemaPath<string>, limits: (record: T) => Limits): void {
  validate(row, ({ value, valueOf }) => {
    const { min, max } = limits(valueOf(record));
    const { length } = new TextEncoder().encode(value());
    const error = { kind: 'length', min, max };
    return !length || (length >= min && length <= max) ? undefined : error;
  });
}

/** A time is needed, within limits; both are compared as exactly as the limits are written. */
export function withinTimes(row: SchemaPath<string>, limits: () => TimeLimits): void {
  withinTexts(row, TIME_LIMITS, limits, timeOf);
}

/** A date is needed, within limits that may depend on another row. */
export function withinDates(row: SchemaPath<string>, limits: TimeLimitsOf): void {
  withinTexts(row, DATE_LIMITS, limits, dateOf);
}

type TimeLimitsOf = (context: FieldContext<string>) => TimeLimits;

/** Such texts compare like what they mean. */
function withinTexts(
  row: SchemaPath<string>,
  key: typeof TIME_LIMITS,
  limits: TimeLimitsOf,
  partOf: (text: string) => string,
): void {
  required(row);
  metadata(row, key, limits);
  validate(row, (context) => {
    const { min, max } = limits(context);
    const part = partOf(context.value()).slice(0, min.length);
    return part >= min && part <= max ? undefined : { kind: 'time' };
  });
}

/** An address is a host's name (a port may follow), an IP address, or either; an empty one is left to `required`. */
export function hostAddress(row: SchemaPath<string>, type: 'both' | 'ip' | 'hostname' = 'both'): void {
  validate(row, ({ value }) => {
    const host = value().trim();
    const valid = (type !== 'hostname' && isValidIp(host)) || (type !== 'ip' && isValidHostname(host));
    return !host || valid ? undefined : { kind: 'host' };
  });
}

/** Keyboards like to add a blank, which doesn't count. */
export function emailAddress(row: SchemaPath<string>): void {
  validate(row, ({ value }) => (/^\s*([^\s@]+@[^\s@]+\s*)?$/.test(value()) ? undefined : { kind: 'email' }));
}
