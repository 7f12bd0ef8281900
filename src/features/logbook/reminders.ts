import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc';
import { DeviceTime } from '@core/model/device-time';
import type { Period } from '@core/model/logbook-readings';
import { type LogbookCategory, type LogbookEvent, NEW_EVENT } from './logbook-model';

dayjs.extend(utc);

const UNITS = ['days', 'weeks', 'months', 'years'];

/** How a reminder looks among the entries. */
const REMINDER = 'REMINDER';

export const isReminder = ({ Comment }: LogbookEvent): boolean => Comment === REMINDER;

/** When the category reminds again after this time; null for a single reminder. */
export function nextReminder({ extendedPara }: LogbookCategory, time: string): string | null {
  const { Repeat = 0, RepeatUnit = '' } = extendedPara;
  if (!(Repeat > 0) || !UNITS.includes(RepeatUnit)) return null;
  const [wallClock, offset] = [time.slice(0, 19), time.slice(19)];
  const next = dayjs
    .utc(wallClock)
    .add(Repeat, RepeatUnit as 'days')
    .format('YYYY-MM-DDTHH:mm:ss');
  // Less than a day, as another program may have stored it, would repeat the same time for ever.
  return next > wallClock ? next + offset : null;
}

/** The reminders that fall into a period of the tank's wall clock, each as an entry that stands in lists. */
export function getRemindersForPeriod(categories: readonly LogbookCategory[], { from, to }: Period): LogbookEvent[] {
  return categories.flatMap((category) => {
    const reminders: LogbookEvent[] = [];
    let time = category.NextReminder_ISO8601;
    while (time && DeviceTime.wallClock(time) <= to) {
      if (DeviceTime.wallClock(time) >= from)
        reminders.push({
          ...NEW_EVENT,
          SourceID: category.SourceID,
          Comment: REMINDER,
          time_ISO8601: time,
          extendedPara: { Comment: category.extendedPara.Comment },
        });
      time = nextReminder(category, time);
    }
    return reminders;
  });
}
