/*
 * Builds a small logbook of three categories and five entries around the current day. Names and
 * titles come from the given texts, and times are laid out relative to now, so the examples always
 * look recent.
 */
import { DeviceTime } from '@core/model/device-time';
import { MEASUREMENT_VALUE } from './category-types';
import { FIRST_EXAMPLE, type LogbookCategory, type LogbookEvent, NEW_CATEGORY, NEW_EVENT } from './logbook-model';
import type { Logbook } from './working-copy';

const DAY = 86_400;
/**
 * Counting down from FIRST_EXAMPLE keeps each id within what `isExample` recognises.
 */
const [ALKALINITY, NOTE, MAINTENANCE] = [FIRST_EXAMPLE, FIRST_EXAMPLE - 1, FIRST_EXAMPLE - 2];

/** What the guided tour explains, in the user's language. */
export function exampleLogbook(texts: Readonly<Record<string, string>>, utcOffset: number): Logbook {
  /** So many days from today, at a time of the tank's clock. */
  const time = (days: number, clock: string) => {
    const day = DeviceTime.unixToIso8601(Date.now() / 1000 + days * DAY, utcOffset);
    // Keeps the day and the offset and replaces only the clock: 09:26:53+02:00 with 16:00 becomes
    // 16:00:00+02:00.
    return `${day.slice(0, 11)}${clock}:00${day.slice(19)}`;
  };
  // The nested `extendedPara` is merged anew after `more`, which would otherwise replace the
  // defaults with its few members.
  const category = (
    SourceID: number,
    SensorType: number,
    name: string,
    Color: string,
    more: Partial<LogbookCategory> = {},
  ): LogbookCategory => ({
    ...NEW_CATEGORY,
    SourceID,
    SensorType,
    SourceName: texts[name]!,
    ...more,
    extendedPara: { ...NEW_CATEGORY.extendedPara, ...more.extendedPara, Color },
  });
  // Here `extendedPara` is replaced as a whole, so an entry that brings its own has none of the
  // defaults of NEW_EVENT.
  const event = (place: number, SourceID: number, time_ISO8601: string, more: Partial<LogbookEvent>): LogbookEvent => ({
    ...NEW_EVENT,
    ID: FIRST_EXAMPLE - place,
    SourceID,
    time_ISO8601,
    ...more,
  });
  return {
    Categories: [
      category(ALKALINITY, MEASUREMENT_VALUE, 'ALKALINITY', '#00aba9', {
        Unit1: 'dKH',
        extendedPara: { Repeat: 3 },
        NextReminder_ISO8601: time(0, '15:00'),
      }),
      category(NOTE, 0, 'NOTE', '#d8c100'),
      category(MAINTENANCE, 2, 'MAINTENANCE', '#825a2c'),
    ],
    Events: [
      event(0, NOTE, time(-1, '16:00'), { extendedPara: { Title: texts['NO_ALGAE'], State: 1 } }),
      event(1, ALKALINITY, time(-1, '16:15'), { floatValue1: 8 }),
      event(2, ALKALINITY, time(-2, '16:30'), { floatValue1: 7 }),
      event(3, ALKALINITY, time(-3, '16:00'), { floatValue1: 9 }),
      event(4, MAINTENANCE, time(-2, '16:30'), {
        extendedPara: { Title: texts['WATER_CHANGE'], DurationInMinutes: 30 },
      }),
    ],
  };
}
