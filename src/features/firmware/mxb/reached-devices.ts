import { MXBDefs } from '@core/model/mxb-defs';
import { MXBDeviceInfo } from '@core/model/mxb-device-info';

interface Target {
  /** The devices for which the file is made, as its header says. */
  readonly name: string;
  /** The controller has a display of its own on its bus. */
  readonly isOutdoor: boolean;
  /** The file is for that display. */
  readonly isBuiltIn: boolean;
}

/** Of what a search has found those that count as devices which the firmware would reach. */
export function reachedDevices(found: readonly MXBDeviceInfo[], { isOutdoor, isBuiltIn }: Target): MXBDeviceInfo[] {
  const isDisplay = ({ Type }: MXBDeviceInfo) => Type === MXBDefs.DeviceTypes.MXB_DEVICETYPE_MEDRIXTOUCH;
  const leftOut = isOutdoor && !isBuiltIn ? found.find(isDisplay) : undefined;
  return found.filter((device) => device !== leftOut);
}

/**
 * All that hang on the bus would take the firmware, whatever it is made for: so there may be one that it fits, or none. A device
 * that has lost its firmware isn't found.
 */
export const mayStart = (reached: readonly MXBDeviceInfo[], { name }: Pick<Target, 'name'>): boolean =>
  reached.length < 2 && reached.every(({ Type = -1 }) => MXBDeviceInfo.checkDeviceTypeByFilename(Type, name));
