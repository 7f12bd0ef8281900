import type { Limits } from '@app/forms';
import { scaleValue } from '@core/link/scale-value';
import { isNumber } from '@core/model/validation-predicates';
import { type DynamicNominalValueFileRecord, isStorable, LAST_DATE, sortFileRecords } from './file-records';

interface Imported {
  readonly records: readonly DynamicNominalValueFileRecord[];
  /** Each line has given a record, but for the first one, which may name the columns. */
  readonly isComplete: boolean;
}

const DAY = 86_400_000;
const SEPARATORS = ['\t', ';', ','];
const DATE = /^\D*(\d{1,2})\D+(\d{1,2})\D+(\d{4}|\d\d)(?!\d)/;
/** One told by a twelve-hour clock would be read as half a day too early. */
const TIME = /^\D*(\d{1,2})\D(\d\d)(?!\d)(?!.*[ap]\.?m)/i;

/** Reads the lines of a table, each with a date, a time and a value in the type's unit. */
export function parseCSVtoDNVAndFileRecords(text: string, decimals: number, limits: Limits): Imported {
  const lines = text.split(/\r?\n/);
  const separator = SEPARATORS.find((sign) => lines[0]!.indexOf(sign) > 0);
  if (!separator) return { records: [], isComplete: false };
  const rows = lines
    .map((line, index) => ({ index, fields: line.split(separator) }))
    .filter(({ fields }) => fields.length > 2 && fields.some((field) => field.trim()));
  const dates = daysOf(rows.map(({ fields }) => fields[0]!));
  const read = rows.map(({ index, fields: [, time = '', value = ''] }, i) => {
    const [DateValue, TimeValue] = [dates[i], minutesOf(time)];
    const nominal = valueOf(value);
    const NominalValue = scaleValue(nominal, decimals);
    const isValid = nominal >= limits.min && nominal <= limits.max && isStorable(NominalValue);
    const isRecord = DateValue !== undefined && TimeValue !== undefined && isValid;
    return { index, record: isRecord ? { DateValue, TimeValue, NominalValue } : undefined };
  });
  return {
    records: sortFileRecords(read.flatMap(({ record }) => record ?? [])),
    isComplete: read.every(({ index, record }) => record || index === 0),
  };
}

/**
 * The dates of a file are all written in one order, which a single one may not tell: with the day first if all can be read so,
 * else with the month first. Only where neither fits all of them, each is read as it can be.
 */
function daysOf(texts: readonly string[]): (number | undefined)[] {
  const dates = texts.map((text) => {
    const [, first = 0, second = 0, year = 0] = DATE.exec(text)?.map(Number) ?? [];
    return [dayNumber(first, second, year), dayNumber(second, first, year)] as const;
  });
  const readable = dates.filter((orders) => orders.some((day) => day !== undefined));
  const order = ([0, 1] as const).find((order) => readable.every((orders) => orders[order] !== undefined));
  return dates.map((orders) => (order === undefined ? (orders[0] ?? orders[1]) : orders[order]));
}

/** Days since 2000-01-01. */
function dayNumber(day: number, month: number, year: number): number | undefined {
  const date = new Date(Date.UTC(year < 100 ? 2000 + year : year, month - 1, day));
  const days = (date.getTime() - Date.UTC(2000, 0, 1)) / DAY;
  const exists = date.getUTCDate() === day && date.getUTCMonth() === month - 1;
  return exists && days >= 0 && days <= LAST_DATE ? days : undefined;
}

function minutesOf(text: string): number | undefined {
  const [, hours = NaN, minutes = NaN] = TIME.exec(text)?.map(Number) ?? [];
  return hours < 24 && minutes < 60 ? hours * 60 + minutes : undefined;
}

/** Not-a-number for a missing one too. */
function valueOf(text: string): number {
  const plain = text.trim().replace(',', '.');
  return isNumber(plain) ? Number(plain) : NaN;
}
