/** What the wheels of a picker choose: a time of day, a duration with or without seconds, or a day of the year. */
export type WheelFormat = 'time' | 'HH:mm' | 'HH:mm:ss' | 'MM-DD';

type Part = 'hour' | 'minute' | 'second' | 'month' | 'day';

export interface Wheel {
  part: Part;
  value: number;
  options: number[];
}

const PARTS: Record<WheelFormat, Part[]> = {
  time: ['hour', 'minute'],
  'HH:mm': ['hour', 'minute'],
  'HH:mm:ss': ['hour', 'minute', 'second'],
  'MM-DD': ['month', 'day'],
};
const RANGES: Record<Part, [first: number, last: number]> = {
  hour: [0, 23],
  minute: [0, 59],
  second: [0, 59],
  month: [1, 12],
  day: [1, 31],
};
const DAYS = [31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31];

/** Where the wheels stand when there is no value yet. */
export const START: Record<WheelFormat, string> = {
  time: '00:00',
  'HH:mm': '00:00',
  'HH:mm:ss': '00:00:00',
  'MM-DD': '01-01',
};

const split = (text: string) => text.split(/[:-]/).map(Number);

/** The wheels of a text such as "21:05", whose first one offers only what lies within the limits. */
export function wheelsOf(format: WheelFormat, text: string, min = '', max = ''): Wheel[] {
  const values = split(text);
  return PARTS[format].map((part, index) => {
    const [first, last] = RANGES[part];
    const from = index === 0 && min ? split(min)[0]! : first;
    const to = index === 0 && max ? split(max)[0]! : part === 'day' ? DAYS[values[0]! - 1]! : last;
    return {
      part,
      value: values[index] ?? first,
      options: Array.from({ length: to - from + 1 }, (_, option) => from + option),
    };
  });
}

/** The text after a wheel was turned, moved to the nearest one that exists and lies within the limits. */
export function turned(format: WheelFormat, text: string, wheel: number, value: number, min = '', max = ''): string {
  const values = split(text).with(wheel, value);
  if (format === 'MM-DD') values[1] = Math.min(values[1]!, DAYS[values[0]! - 1]!);
  const result = values.map((value) => String(value).padStart(2, '0')).join(format === 'MM-DD' ? '-' : ':');
  return limited(result, min, max);
}

/** All texts of a format have the same length, the largest part first, so that they compare like what they mean. */
export function limited(text: string, min = '', max = ''): string {
  if (min && text < min) return min;
  return max && text > max ? max : text;
}
