import { RGBColor } from './rgb-color';
import { SensorType } from './sensor-type';

const COLORS: Partial<Record<SensorType, string>> = {
  [SensorType.TEMP]: '#93c2ef',
  [SensorType.PH]: '#90ed7d',
  [SensorType.REDOX]: '#000000',
  [SensorType.CONDUCTANCE_F]: '#f7a35c',
  [SensorType.CONDUCTANCE_S]: '#f7a35c',
  [SensorType.CONDUCTANCE_B]: '#f7a35c',
  [SensorType.HUMIDITY]: '#8085e9',
  [SensorType.AIRTEMP]: '#e4d354',
  [SensorType.OXYGEN]: '#bdbdbd',
  [SensorType.VOLTAGE]: '#f4c500',
  [SensorType.KH]: '#c8ccd9',
  [SensorType.CALCIUM]: '#fad207',
  [SensorType.MAGNESIUM]: '#ff8080',
  [SensorType.POTASSIUM]: '#7ff238',
  [SensorType.SODIUM]: '#fa4123',
  [SensorType.NITRATE]: '#e04eb1',
};

const STEP_PERCENT = 15;
const LIMIT_PERCENT = 80;

/** The chart colour of a sensor that comes after others of its type: each is lighter than the last, then they get darker. */
export function getSensorColor(type: SensorType, before: number): string {
  const base = COLORS[type] ?? '#ccc';
  const color = new RGBColor(base);
  let steps = before;
  while (steps && color.lighten(STEP_PERCENT, LIMIT_PERCENT)) steps--;
  if (steps) color.fromHex(base);
  while (steps && color.darken(STEP_PERCENT, LIMIT_PERCENT)) steps--;
  return color.toHex();
}
