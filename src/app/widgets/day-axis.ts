import { inject } from '@angular/core';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { LocaleFormats } from '@app/services/locale-formats';

/** The minutes of a day, the days of a year without 29 February, or the days from one date to another, since 2000-01-01. */
export type DayAxisKind = 'day' | 'year' | { readonly from: number; readonly to: number };

/** What stands below a day chart, and how it tells a place on it. */
export interface DayAxis {
  readonly from: number;
  readonly length: number;
  /** After its end it begins again. */
  readonly isRound: boolean;
  readonly ticks: readonly { readonly at: number; readonly text: string }[];
  readonly text: (at: number) => string;
}

const MINUTE = 60_000;
const HOUR = 60;
const MONTHS = [31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31];
/** Days between dates are whole ones. */
const DATES = 12;

/** In a component's constructor: makes the axes of day charts, in the user's formats. */
export function dayAxes(): (kind: DayAxisKind) => DayAxis {
  const dates = inject(LocaleDateFormatPipe);
  const formats = inject(LocaleFormats);
  const time = (at: number, format = 'LT') => dates.transform(new Date(at * MINUTE).toISOString(), format);
  const date = (year: number, day: number, format: string) =>
    dates.transform(new Date(Date.UTC(year, 0, 1 + day)).toISOString(), format);
  /** "06", or "06 AM" where people count so. */
  const hour = formats.TIME_FORMAT.replace(/\W?mm/, '');

  return (kind) => {
    if (kind === 'day') {
      const ticks = Array.from({ length: 25 }, (_, i) => ({ at: i * HOUR, text: time(i * HOUR, hour) }));
      return { from: 0, length: 24 * HOUR, isRound: true, ticks, text: time };
    }
    if (kind === 'year') {
      let first = 0;
      const ticks = MONTHS.map((days, month) => {
        first += days;
        return { at: first - days / 2, text: formats.SHORT_MONTH_NAMES[month]! };
      });
      return { from: 0, length: first, isRound: true, ticks, text: (at) => date(2001, at, 'C:DM') };
    }
    const { from, to } = kind;
    const every = Math.max(1, Math.ceil((to - from) / DATES));
    const ticks = Array.from({ length: Math.floor((to - from) / every) + 1 }, (_, i) => from + i * every).map((at) => ({
      at,
      text: date(2000, at, formats.SHORT_DAY_MONTH_FORMAT),
    }));
    return { from, length: Math.max(1, to - from), isRound: false, ticks, text: (at) => date(2000, at, 'L') };
  };
}
