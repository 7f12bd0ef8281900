import { MXBDefs } from '@core/model/mxb-defs';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import type { QuarvDevice } from '@core/model/quarv-device';
import { DisplaysWithRanges } from './display-with-ranges';
import { touchDisplayTable, touchRangesTable } from './touch-display-codes';

/** The touch display on the device's bus; nothing where there is none. */
export const touchDisplayOn = ({ busDevices }: QuarvDevice): MXBDeviceInfo | undefined =>
  busDevices.find(({ Type }) => Type === MXBDefs.DeviceTypes.MXB_DEVICETYPE_MEDRIXTOUCH);

/** Without a display, all that is asked of it fails. */
export function touchDisplayOf(device: QuarvDevice) {
  const on = touchDisplayOn(device) ?? {};
  return new DisplaysWithRanges(device, touchDisplayTable(on), touchRangesTable(on));
}
