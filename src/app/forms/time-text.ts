/** The parts of an ISO 8601 text around its time of day. */
const TIME = /^(.*T)(\d\d:\d\d)(:\d\d)?(?:\.\d+)?(.*)$/;

/** The time of day in an ISO 8601 text, in the text's own offset, as "HH:mm:ss"; empty when there is none. */
export function timeOf(text: string): string {
  const [, , minutes, seconds = ':00'] = TIME.exec(text) ?? [];
  return minutes ? minutes + seconds : '';
}

/** The text with another time of day ("HH:mm" or "HH:mm:ss"), its date and offset as they were. */
export function withTime(text: string, time: string): string {
  const [, date = '2000-01-01T', , , offset = 'Z'] = TIME.exec(text) ?? [];
  return `${date}${time.padEnd(8, ':00')}${offset}`;
}

/** The date in an ISO 8601 text, in the text's own offset, as "YYYY-MM-DD"; empty when there is none. */
export const dateOf = (text: string): string => /^\d{4}-\d\d-\d\d/.exec(text)?.[0] ?? '';

/** The text with another date, its time of day and offset as they were. */
export const withDate = (text: string, date: string): string =>
  dateOf(text) ? date + text.slice(date.length) : `${date}T00:00:00Z`;

/** A time of day, in minutes after midnight, as a time row takes it. */
export const timeText = (minutes: number): string => new Date(minutes * 60_000).toISOString();

export function minutesOf(text: string): number {
  const [hours = 0, minutes = 0] = timeOf(text).split(':').map(Number);
  return hours * 60 + minutes;
}
