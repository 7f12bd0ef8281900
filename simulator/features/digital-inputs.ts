import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import type { Feature } from '../device-types';

/** A feed pause, a maintenance, a water change, a thunderstorm, nothing, and what no app offers. */
const FUNCTIONS = [2, 1, 0, 3, DEFS.SF_NONE, 19];
const CHANGING = 2;

/** Contacts that start something, of which one opens and closes every ten seconds. */
export const digitalInputs: Feature = (device) => {
  const count = device.count('DIGITALINPUT1_FUNCTION');
  for (let i = 0; i < count; i++) device.set(device.code('DIGITALINPUT1_FUNCTION', i), FUNCTIONS[i] ?? DEFS.SF_NONE);
  if (!count) return;
  device.set(device.code('GETDIGITALINPUTCOUNT'), count);
  const state = device.code('DIGITALINPUTSSTATE');
  let seconds = 0;
  device.everySecond(() => {
    if (++seconds % 10 === 0) device.set(state, Number(device.get(state)) ^ (1 << CHANGING));
  });
};
