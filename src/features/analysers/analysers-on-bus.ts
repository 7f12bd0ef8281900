import { hasBusDevice } from '@core/model/device-abilities';
import { supports } from '@core/model/limits/supports';
import { MXBDefs } from '@core/model/mxb-defs';
import type { QuarvDevice } from '@core/model/quarv-device';

const { MXB_DEVICETYPE_KHWARDEN, MXB_DEVICETYPE_KHWARDEN_ZE, MXB_DEVICETYPE_IONWARDEN, MXB_DEVICETYPE_IONWARDEN_ZE } =
  MXBDefs.DeviceTypes;

export const hasKhWarden = (device: QuarvDevice): boolean =>
  hasBusDevice(device, MXB_DEVICETYPE_KHWARDEN, MXB_DEVICETYPE_KHWARDEN_ZE);

/** Old firmware can't tell what is on its bus, and knows none. */
export const hasIonWarden = (device: QuarvDevice): boolean =>
  supports(device, 'ionWarden', 'MinFirmware') &&
  hasBusDevice(device, MXB_DEVICETYPE_IONWARDEN, MXB_DEVICETYPE_IONWARDEN_ZE);
