import type { Feature } from '../device-types';

const KEYS = 6;
const UNTOUCHED = 400;
/** A key counts as touched once its value has fallen by this part. */
const SENSITIVITY = 0.2;
const CALIBRATION_SECONDS = 3;

/** Keys that feel the finger. Writing a lower value to one presses it. */
export const touchKeys: Feature = (device) => {
  const command = device.code('CALIBRATECTOUCH');
  if (command < 0) return;
  const levels = new Array<number>(KEYS).fill(UNTOUCHED);
  let seconds = 0;
  let calibrated = Infinity;
  const noise = (key: number) => Math.round(2 * Math.sin(seconds * (key + 1)));
  const stored = (key: number) => device.code('CTOUCH_CALI1') + key;

  levels.forEach((_, key) => {
    const read = () => levels[key]! + noise(key);
    device.define(device.code('CTOUCH_ACTVALUE1') + key, read, (value) => (levels[key] = Number(value)));
    device.set(stored(key), UNTOUCHED * SENSITIVITY);
  });
  device.define(
    command,
    () => 0,
    () => (calibrated = seconds + CALIBRATION_SECONDS),
  );
  device.everySecond(() => {
    if (++seconds < calibrated) return;
    calibrated = Infinity;
    levels.forEach((level, key) => device.set(stored(key), Math.round((level + noise(key)) * SENSITIVITY)));
  });
};
