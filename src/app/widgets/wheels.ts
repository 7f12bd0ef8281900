/** What the wheels of a picker choose: a time of day, a duration as exact as its format, a date, or a day of any year. */
export type WheelFormat = 'time' | 'HH:mm' | 'HH:mm:ss' | 'mm:ss' | 'YYYY-MM-DD' | 'MM-DD';

type Part = 'hour' | 'minute' | 'second' | 'year' | 'month' | 'day';

export interface Wheel {
  part: Part;
  /** Which number of the text it turns. */
  place: number;
  value: number;
  options: number[];
}

const PARTS: Record<WheelFormat, Part[]> = {
  time: ['hour', 'minute'],
  'HH:mm': ['hour', 'minute'],
  'HH:mm:ss': ['hour', 'minute', 'second'],
  'mm:ss': ['minute', 'second'],
  'YYYY-MM-DD': ['year', 'month', 'day'],
  'MM-DD': ['month', 'day'],
};
const RANGES: Record<Part, [first: number, last: number]> = {
  hour: [0, 23],
  minute: [0, 59],
  second: [0, 59],
  year: [2000, 2099],
  month: [1, 12],
  day: [1, 31],
};

/** Where the wheels stand when there is no value yet. */
export const START: Record<WheelFormat, string> = {
  time: '00:00',
  'HH:mm': '00:00',
  'HH:mm:ss': '00:00:00',
  'mm:ss': '00:00',
  'YYYY-MM-DD': '2000-01-01',
  'MM-DD': '01-01',
};

const split = (text: string) => text.split(/[:-]/).map(Number);

/** Of the month in a date, or in a day of any year: there the 29th of February exists. */
const daysOfMonth = (date: readonly number[]) => new Date(Date.UTC(date.at(-3) ?? 2000, date.at(-2)!, 0)).getUTCDate();

/** The wheels of a text such as "21:05", whose first one offers only what lies within the limits. */
export function wheelsOf(format: WheelFormat, text: string, min = '', max = ''): Wheel[] {
  const values = split(text);
  return PARTS[format].map((part, place) => {
    const [first, last] = RANGES[part];
    const from = place === 0 && min ? split(min)[0]! : first;
    const to = place === 0 && max ? split(max)[0]! : part === 'day' ? daysOfMonth(values) : last;
    return {
      part,
      place,
      value: values[place] ?? first,
      options: Array.from({ length: to - from + 1 }, (_, option) => from + option),
    };
  });
}

/** The text after a wheel was turned, moved to the nearest one that exists and lies within the limits. */
export function turned(format: WheelFormat, text: string, wheel: number, value: number, min = '', max = ''): string {
  const values = split(text).with(wheel, value);
  const isDate = format.endsWith('DD');
  if (isDate) values.push(Math.min(values.pop()!, daysOfMonth([...values, 1])));
  const result = values.map((value) => String(value).padStart(2, '0')).join(isDate ? '-' : ':');
  return limited(result, min, max);
}

/** All texts of a format have the same length, the largest part first, so that they compare like what they mean. */
export function limited(text: string, min = '', max = ''): string {
  if (min && text < min) return min;
  return max && text > max ? max : text;
}
