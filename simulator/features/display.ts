import { isLargeController } from '@core/model/family';
import type { Feature, Parameter } from '../device-types';

/** Of the first flow sensor and the level inputs, and of the moon. */
const SETTINGS: Partial<Record<Parameter, number>> = {
  DISPLAY_SHOWMASK1: 17,
  DISPLAY_SHOWMASK2: 256,
  DISPLAY_BRIGHT: 70,
  DISPLAY_DARK: 30,
  DISPLAY_DARKSTARTTIME: 1140,
  DISPLAY_DARKENDTIME: 300,
  DISPLAY_CHANGETIME: 5,
  DISPLAY_DATETIMEMODE: 0,
};
/** Its first row stands among the names that a controller keeps. */
const GREETING = 200;

/** The display of a controller. */
export const display: Feature = (device) => {
  for (const [parameter, value] of Object.entries(SETTINGS)) device.set(device.code(parameter as Parameter), value);
  if (isLargeController(device)) device.set(device.code('DESCRIPTIONS_START') + GREETING, 'My reef');
};
