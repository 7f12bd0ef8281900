import { DEVICE_EPOCH } from '@core/link/code-data-pair';
import { RGBColor } from '@core/model/rgb-color';

interface Conversion {
  read(value: number): unknown;
  /** Values come from records, whose types a row can't check. */
  write(value: never): number;
}

/** What a record can hold for a number, beside the number itself. */
export const CONVERSIONS = {
  /** People count from 1, devices from 0. */
  counted: { read: (value: number) => value + 1, write: (value: number) => value - 1 },
  flag: { read: Boolean, write: (value: unknown) => (value ? 1 : 0) },
  /** Minutes after midnight, as ISO 8601 text. */
  time: { read: timeText, write: minutesOf },
  /** Days since 2000-01-01, as ISO 8601 text. */
  date: { read: dateText, write: daysOf },
  /** As "#rrggbb", from 16 bits or from 32 with blue in the lowest byte. */
  color16: {
    read: (word: number) => new RGBColor(word, 16).toHex(),
    write: (color: string) => new RGBColor(color).toWord16(),
  },
  color32: {
    read: (word: number) => new RGBColor(word, 32, false).toHex(),
    write: (color: string) => new RGBColor(color).toWord32(false),
  },
} satisfies Record<string, Conversion>;

export type ConversionName = keyof typeof CONVERSIONS;

/** Today at the time of day, in the phone's offset at midnight. */
function timeText(minutes: number): string {
  const midnight = new Date();
  midnight.setHours(0, 0, 0, 0);
  const offset = -midnight.getTimezoneOffset();
  const wallClock = new Date(midnight.getTime() + (offset + minutes) * 60000).toISOString().slice(0, 19);
  const twoDigits = (value: number) => String(Math.trunc(Math.abs(value))).padStart(2, '0');
  return `${wallClock}${offset < 0 ? '-' : '+'}${twoDigits(offset / 60)}:${twoDigits(offset % 60)}`;
}

/** Whether both tell the same. A time of day as text also has the day on which it was read: that is nobody's change. */
export const isSameValue = (one: unknown, other: unknown): boolean => withoutDays(one) === withoutDays(other);

const withoutDays = (value: unknown): string | undefined =>
  JSON.stringify(value)?.replace(/[\d-]{10}(T[\d:]{8})[+-]\d\d:\d\d/g, '$1');

function dateText(days: number): string {
  return new Date((DEVICE_EPOCH + days * 86400) * 1000).toISOString().replace('.000', '');
}

// Both read the text as it stands, in its own offset.

function minutesOf(text: string): number {
  const [, hours, minutes] = /T(\d\d):(\d\d)/.exec(text) ?? [];
  return Number(hours) * 60 + Number(minutes);
}

function daysOf(text: string): number {
  return (Date.parse(text.slice(0, 10)) / 1000 - DEVICE_EPOCH) / 86400;
}
