import type { Value } from './device-types';
import type { BusDevice } from './features/bus-devices';

const MINUTE = 60_000;
const MEASUREMENTS = 2003;
/** What it has stored when it starts. */
const STORED = 4820;
const RANGES = 60;
const SENSORS = 32;
const [WHITE, BLACK, GREEN, RED, ORANGE, BLUE] = [0xffff, 0, 0x07e0, 0xf800, 0xfc00, 0x001f];

const SETTINGS: Readonly<Record<number, number>> = {
  // The third theme, without sounds; the backlight and its night.
  ...{ 10: 3, 11: 102, 20: 0, 21: 40, 22: 20, 23: 1140, 24: 300, 25: 0, 30: 600 },
  ...{ 40: 0, 41: GREEN, 42: WHITE, 43: RED, 44: WHITE, 45: WHITE, 46: ORANGE, 47: BLUE, 48: WHITE },
  ...{ 49: 13, 50: 33, 51: 43, 52: 0, 53: BLACK },
};

/** A display that stores a measurement each minute, until it is told to delete them. */
export function touchDisplay(on: BusDevice): void {
  const codes: Record<number, Value> = (on.specialCodes = { ...SETTINGS });
  for (let sensor = 0; sensor < SENSORS; sensor++) codes[RANGES + sensor] = 100;
  // From a quarter of what the second sensor can measure on.
  codes[RANGES + 1] = 6500;
  let [stored, since] = [STORED, Date.now()];
  Object.defineProperty(codes, MEASUREMENTS, {
    get: () => stored + Math.floor((Date.now() - since) / MINUTE),
    set: (count: number) => ([stored, since] = [count, Date.now()]),
  });
}
