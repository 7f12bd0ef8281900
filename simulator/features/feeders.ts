/*
 * Keeps the food level of each feeder and lowers it by one for each portion, whether a command or
 * a timer asks for it. State, alarms and warnings are derived from the stored level and threshold
 * on reading, so they follow any write to these codes.
 */
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import type { DeviceState, Feature } from '../device-types';
import { whenTimerStarts } from './timers';

const CAPACITY = 200;
const THRESHOLD = 20;
const FIRST_NAME = 344;

/** What each of them holds. The first one feeds by the fifth timer. */
const LEVELS = [150, 35, 12, 0];
/**
 * The timer's index stands in the second byte, counted from 0.
 */
const FIRST_PROPS = DEFS.FEEDER_ACTIVATEDBYTIMER | (4 << 8);

/** Automatic feeders, which give a portion at each command, or by their timer, until they are empty. */
export const feeders: Feature = (device) => {
  LEVELS.slice(0, device.count('FEEDER1_PROPS')).forEach((level, index) => install(device, level, index));
  device.shared.onCommand(DEFS.SF_STARTFEEDING, (_, index) => feed(device, index));
  // Taken without any effect.
  device.shared.onCommand(DEFS.SF_PROGRAMFEEDERINDEX, () => undefined);
};

function install(device: DeviceState, level: number, index: number): void {
  device.set(device.code('FEEDER1_CAPACITY', index), CAPACITY);
  device.set(device.code('FEEDER1_ALARMTHRESHOLD', index), THRESHOLD);
  device.set(device.code('FEEDER1_FILLINGLEVEL', index), level);
  device.set(device.code('FEEDER1_PROPS', index), index ? 0 : FIRST_PROPS);
  const firstName = device.code('DESCRIPTIONS_START');
  if (firstName >= 0) device.set(firstName + FIRST_NAME + index, index ? '' : 'Flakes');

  const value = (code: number) => Number(device.get(code));
  const food = () => value(device.code('FEEDER1_FILLINGLEVEL', index));
  const threshold = () => value(device.code('FEEDER1_ALARMTHRESHOLD', index));
  const isAlarm = () => food() < threshold();
  // With a threshold of 20, a level of 35 gives only this warning, 12 gives warning and alarm, and
  // 0 adds the empty bit: states 2, 3 and 7.
  const isWarning = () => food() < 2 * threshold();
  const isEmpty = () => food() === 0;
  device.define(
    device.code('FEEDER1_STATE', index),
    () => Number(isAlarm()) | (Number(isWarning()) << 1) | (Number(isEmpty()) << 2),
  );
  device.shared.raise('FEEDERALARMMASK', index, isAlarm);
  // Empty feeders use the mask's second byte, next to their ordinary alarm in the first.
  device.shared.raise('FEEDERALARMMASK', 8 + index, isEmpty);
  // Unlike the state word, this mask drops the warning once the alarm is raised.
  device.shared.raise('FEEDERWARNINGMASK', index, () => isWarning() && !isAlarm());
  whenTimerStarts(device, device.code('FEEDER1_PROPS', index), () => feed(device, index));
}

function feed(device: DeviceState, index: number): void {
  const level = device.code('FEEDER1_FILLINGLEVEL', index);
  // Stays at 0 when empty. Feed pauses that follow a feeder look for a falling level, so an empty
  // one starts none.
  device.set(level, Math.max(0, Number(device.get(level)) - 1));
}
