/*
 * Checks the logbook's calculations on small, hand-made data, from times and readings to charts,
 * reminders and CSV. Stored records pass through readingsOf into columns, which are then merged,
 * compared with a period or turned into a series for drawing. Each test builds its own data, so
 * their order doesn't matter. Times are in seconds, and periods include their last second.
 */
import { DeviceTime } from '@core/model/device-time';
import { NO_READINGS, readingsOf, withChanges } from '@core/model/logbook-readings';
import { RecordState } from '@core/model/logbook-records';
import { getParamsForRequest } from '@app/services/stored-readings';
import { expect, it } from 'vitest';
import { generateCSV } from './list/csv';
import { NEW_CATEGORY, NEW_EVENT } from './logbook-model';
import { placesToDraw, seriesOfEvents, seriesOfReadings, statisticsOf } from './logbook-series';
import { getRemindersForPeriod } from './reminders';

const DAY = 86_400;
const ALL = { from: 0, to: Infinity };

it.each([
  ['2024-03-10T08:00:00+05:00', 3600, Date.UTC(2024, 2, 10, 7), '2024-03-10T08:00:00+01:00'],
  ['1969-12-31T19:00:00Z', -18_000, 0, '1969-12-31T19:00:00-05:00'],
  ['1970-01-01', 0, 0, '1970-01-01T00:00:00Z'],
  ['2024-03-10T08:00+05:45', 20_700, Date.UTC(2024, 2, 10, 2, 15), '2024-03-10T08:00:00+05:45'],
])('takes %s for a time of a tank %i s ahead of UTC', (text, offset, time, shown) => {
  // The offset within the text doesn't count: 08:00 with +05:00, for a tank 3600 s ahead, is 07:00
  // UTC.
  expect(DeviceTime.iso8601ToUnix(text, offset)).toBe(time / 1000);
  expect(DeviceTime.unixToIso8601(time / 1000, offset)).toBe(shown);
});

it('asks for days without entries, and for what has changed on the others', () => {
  // Midnight at a tank one hour ahead of UTC, so days begin at 23:00 UTC.
  const start = Date.UTC(2027, 2, 1) / 1000 - 3600;
  const period = { from: start, to: start + 4 * DAY - 1 };
  // Both entries lie on the second day, at its first and its last second. The first day is
  // missing, and the third and fourth join into one period.
  const known = readingsOf([
    { ID: 1, SourceID: 1, Timestamp: start + DAY, LastModified: 500 },
    { ID: 2, SourceID: 1, Timestamp: start + 2 * DAY - 1, LastModified: 400 },
  ]);
  // Of 500 and 400 the earlier change counts.
  expect(getParamsForRequest(known, period, 3600)).toEqual({
    LastModified: 400,
    MissingPeriods: [
      { From: start, To: start + DAY - 1 },
      { From: start + 2 * DAY, To: period.to },
    ],
  });
  expect(getParamsForRequest(NO_READINGS, period, 3600)).toEqual({
    LastModified: 0,
    MissingPeriods: [{ From: period.from, To: period.to }],
  });
});

it('keeps the order of time and all that was written to an entry when it is changed or removed', () => {
  const entry = (ID: number, Timestamp: number, more = {}) => ({ ID, SourceID: 1, Timestamp, Value1: ID, ...more });
  const known = readingsOf([entry(1, 30), entry(2, 10, { Comment: 'two' }), entry(3, 20, { Comment: 'three' })]);
  // Entry 1 moves from the last place to the first, and entry 3 goes along with its comment.
  const changes = readingsOf([entry(1, 5, { Comment: 'one' }), entry(3, 20, { Status: RecordState.Removed })]);
  const { ID, others } = withChanges(known, changes);
  expect([[...ID], others.get(1), others.get(2)]).toEqual([[1, 2], { Comment: 'one' }, { Comment: 'two' }]);
});

it('draws half a year of readings with few points, and none of its spikes is lost', () => {
  const count = 17_520;
  const values = Array.from({ length: count }, (_, i) => ({ ID: i, SourceID: 1, Timestamp: i * 900, Value1: i % 90 }));
  // In place of 53, amid a sawtooth from 0 to 89.
  values[5003]!.Value1 = 390;
  const series = seriesOfReadings({ ...NEW_CATEGORY, SensorType: 20, Precision1: 1 }, readingsOf(values), 0);
  // A column spans about 45 readings and gives two places at most, so 390 columns give no more
  // than 780.
  const places = placesToDraw(series, { from: 0, to: count * 900 }, 390);
  expect([places.length < 800, places.includes(5003)]).toEqual([true, true]);
  // Here each reading has a column of its own. Places 10 to 20 lie in the span, 9 and 21 are the
  // neighbours for the lines.
  expect(placesToDraw(series, { from: 9000, to: 18_000 }, 390)).toEqual(Array.from({ length: 13 }, (_, i) => i + 9));
  // One decimal turns the stored 390 into 39.
  expect(statisticsOf(series, { from: 0, to: Infinity })).toMatchObject({ min: 0, max: 39 });
});

it('reminds again and again, but not after the period', () => {
  const reminder = (time: string, Repeat: number, RepeatUnit: 'days' | 'months') =>
    getRemindersForPeriod([{ ...NEW_CATEGORY, NextReminder_ISO8601: time, extendedPara: { Repeat, RepeatUnit } }], {
      from: Date.UTC(2027, 0, 2) / 1000,
      to: Date.UTC(2027, 0, 9) / 1000 - 1,
    }).map(({ time_ISO8601 }) => time_ISO8601);
  const evening = '2027-01-02T23:30:00+02:00';
  // The next would be on the 11th, after the period's end.
  expect(reminder(evening, 3, 'days')).toEqual([evening, '2027-01-05T23:30:00+02:00', '2027-01-08T23:30:00+02:00']);
  expect(reminder(evening, 0, 'days')).toEqual([evening]);
  expect(reminder('2026-12-08T10:00:00Z', 1, 'months')).toEqual(['2027-01-08T10:00:00Z']);
  // As another program may have stored it.
  expect(reminder('2027-01-08T10:00:00Z', 0.4, 'days')).toEqual(['2027-01-08T10:00:00Z']);
});

it('exports names as they stand but for formulas, and what has no value as nothing', () => {
  const category = { ...NEW_CATEGORY, SourceID: 0, SensorType: 1, SourceName: 'Calcium, "left"', Unit1: '=1+1' };
  // The ID is also the day of the month, so it must have one digit.
  const event = (ID: number, floatValue1: number | null) => ({
    ...NEW_EVENT,
    ID,
    SourceID: 0,
    floatValue1,
    time_ISO8601: `2027-01-0${ID}T23:30:00-05:00`,
  });
  // Drops the first line; the later entry then leads, though it was passed last.
  const [, ...lines] = generateCSV([seriesOfEvents(category, [event(1, -7.5), event(2, null)])], ALL).split('\r\n');
  expect(lines).toEqual([
    `2027-01-02,23:30:00,UTC-05:00,0,"Calcium, ""left""",,'=1+1,,,,`,
    `2027-01-01,23:30:00,UTC-05:00,0,"Calcium, ""left""",-7.5,'=1+1,,,,`,
  ]);
});
