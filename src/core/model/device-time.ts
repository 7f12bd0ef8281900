import type { Period } from './logbook-readings';

const DAY = 86_400;

/**
 * Times by the clock of the tank, whatever the phone's zone. Seconds since 1970 are the same everywhere; with the offset of the
 * tank's clock, in seconds, added they are its wall clock, which texts show with that offset behind them.
 */
export const DeviceTime = {
  getCurrentDeviceTime: (utcOffset: number): string => DeviceTime.unixToIso8601(Date.now() / 1000, utcOffset),

  unixToIso8601(time: number, utcOffset: number): string {
    const minutes = Math.trunc(utcOffset / 60);
    const wallClock = new Date(Math.floor(time + 60 * minutes) * 1000).toISOString().slice(0, 19);
    const [hours, rest] = [Math.trunc(Math.abs(minutes) / 60), Math.abs(minutes) % 60].map(twoDigits);
    return wallClock + (minutes ? `${minutes < 0 ? '-' : '+'}${hours}:${rest}` : 'Z');
  },

  /** The time that the text shows, taken for one of the tank's clock, whatever offset stands behind it. */
  iso8601ToUnix: (text: string, utcOffset: number): number =>
    DeviceTime.wallClock(text) - 60 * Math.trunc(utcOffset / 60),

  /** As seconds, to compare and to calculate. */
  wallClock(text: string): number {
    const [, date, time = '00:00'] = /^(\d{4}-\d\d-\d\d)(?:T(\d\d:\d\d(?::\d\d)?))?/.exec(text) ?? [];
    return Date.parse(`${date}T${time}Z`) / 1000;
  },

  /** The whole days of the tank from that of one time to that of another. */
  days({ from, to }: Period, utcOffset: number): Period {
    const startOf = (time: number) => Math.floor((time + utcOffset) / DAY) * DAY - utcOffset;
    return { from: startOf(from), to: startOf(to) + DAY - 1 };
  },
};

const twoDigits = (value: number) => String(value).padStart(2, '0');
