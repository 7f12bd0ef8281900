import type { TranslateService } from '@ngx-translate/core';

const MONTHS = 'JANUARY FEBRUARY MARCH APRIL MAY JUNE JULY AUGUST SEPTEMBER OCTOBER NOVEMBER DECEMBER'.split(' ');
// The date library's weeks begin on Sunday.
const WEEKDAYS = '_6_SUNDAY _0_MONDAY _1_TUESDAY _2_WEDNESDAY _3_THURSDAY _4_FRIDAY _5_SATURDAY'.split(' ');

/** June stays whole, January is Jan. */
const shortMonth = (name: string): string => (name.length === 4 ? name : name.slice(0, 3));

/** The names of months and weekdays in the app's language, as the date library takes them. */
export function calendarNames(translate: TranslateService) {
  const texts = (group: string, keys: string[]): string[] =>
    keys.map((key) => translate.instant(`SHARED.${group}.${key}`));
  const months = texts('MONTHS', MONTHS);
  const weekdays = texts('WEEKDAYS', WEEKDAYS);
  const weekdaysShort = weekdays.map((name) => name.slice(0, 3));
  return { months, monthsShort: months.map(shortMonth), weekdays, weekdaysShort };
}
