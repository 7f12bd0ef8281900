import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import type { QuarvDevice } from '@core/model/quarv-device';

/** Something that a digital input can start. */
export interface InputFunction {
  /** The byte by which the device knows it. */
  readonly value: number;
  /** The key of its name. */
  readonly text: string;
  /** As people count, where there can be several. */
  readonly number?: number;
}

/** The controller has four water changes, whatever it has of the others. */
const WATER_CHANGES = 4;

export function inputFunctions({ maintenanceCount, feedpauseCount }: QuarvDevice): readonly InputFunction[] {
  return [
    { value: DEFS.SF_NONE, text: 'DIGITALINPUT.FUNCTIONS.NONE' },
    ...several(DEFS.SF_WATERCHANGE, WATER_CHANGES, 'DIGITALINPUT.FUNCTIONS.WATERCHANGE'),
    ...several(DEFS.SF_MAINTENANCE, maintenanceCount, 'DIGITALINPUT.FUNCTIONS.MAINTENANCE'),
    ...several(DEFS.SF_FEEDPAUSE, feedpauseCount, 'DIGITALINPUT.FUNCTIONS.FEEDPAUSE'),
    { value: DEFS.SF_THUNDERSTORM, text: 'DIGITALINPUT.FUNCTIONS.THUNDERSTORM' },
  ];
}

const several = (action: number, count: number, text: string): InputFunction[] =>
  Array.from({ length: count }, (_, index) => ({ value: (index << 4) | action, text, number: index + 1 }));
