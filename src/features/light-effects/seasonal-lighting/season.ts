/** What a day of the year is like. Between two such days the light changes evenly, also across New Year. */
export interface SeasonalLightingPoint {
  /** After New Year, without 29 February. */
  readonly day: number;
  /** Percent, as the length of the sunny time. */
  readonly brightness: number;
  readonly sunDuration: number;
}

const DAYS = 365;
const MOST_POINTS = 24;
/** Nearly 2π: whoever fills a year anew gets the same percentages as ever. */
const CIRCLE = 6.28;
/** Has no 29 February. */
const YEAR = 2001;
const DAY = 86_400_000;

/** The day as an ISO 8601 text, and back. In a leap year a device can have counted one day more, which is New Year here. */
export const textOfDay = (day: number): string => new Date(Date.UTC(YEAR, 0, 1 + (day % DAYS))).toISOString();
export const dayOfText = (text: string): number => (Date.parse(text.slice(0, 10)) - Date.UTC(YEAR, 0, 1)) / DAY;
/** By the phone's calendar; on 29 February the day after it. */
export function today(): number {
  const now = new Date();
  return (Date.UTC(YEAR, now.getMonth(), now.getDate()) - Date.UTC(YEAR, 0, 1)) / DAY;
}

export const byDay = (one: SeasonalLightingPoint, other: SeasonalLightingPoint): number => one.day - other.day;

/** A whole year that is brightest on this day, and has these percentages half a year later. */
export function fillYear({ day, brightness, sunDuration }: SeasonalLightingPoint): SeasonalLightingPoint[] {
  return Array.from({ length: MOST_POINTS }, (_, i) => {
    const height = (Math.cos((i / MOST_POINTS) * CIRCLE) + 1) / 2;
    const percent = (least: number) => Math.floor(height * (100 - least) + least);
    return {
      day: Math.floor((day + (i * DAYS) / MOST_POINTS) % DAYS),
      brightness: percent(brightness),
      sunDuration: percent(sunDuration),
    };
  }).sort(byDay);
}
