import type { Feature, Parameter } from '../device-types';

const SETTINGS: Partial<Record<Parameter, number>> = {
  // Both sounds, the third theme with its picture, and bits of which the app knows nothing.
  QCP_PROPS: 59_397,
  QCP_SERIALNUMBER_SETFLASHADDRESS: 12_190_001,
  QCP_BRIGHT: 128,
  QCP_DARK: 14,
  QCP_DARKSTARTTIME: 20 * 60,
  QCP_DARKENDTIME: 7 * 60,
  QCP_CHANGETIME: 10,
  QCP_THEME_TEXTCOLOR: 0xffffff,
  QCP_THEME_CONTAINERBGCOLOR: 0x102030,
  QCP_THEME_DISABLEDORINACTIVECOLOR: 0x808080,
  QCP_THEME_SCREENBGTOPCOLOR: 0x002030,
  QCP_THEME_SCREENBGBOTTOMCOLOR: 0x001030,
  QCP_THEME_CHARTRUNCOLOR: 0xff8000,
};
/** From where to where the curves of the first sensors are drawn; those of the others show all that they can measure. */
const RANGES = [26_784, 37_631];
const WHOLE_RANGE = 255;

/** The display with keys that belongs to a controller. */
export const controlPad: Feature = (device) => {
  if (device.code('QCP_PROPS') < 0) return;
  for (const [parameter, value] of Object.entries(SETTINGS)) device.set(device.code(parameter as Parameter), value);
  for (let i = 0; i < device.count('SENSORPARA1_CHARTRANGE'); i++)
    device.set(device.code('SENSORPARA1_CHARTRANGE', i), RANGES[i] ?? WHOLE_RANGE);
};
