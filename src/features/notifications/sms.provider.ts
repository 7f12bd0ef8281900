import type { Resource } from '@app/feature/bound-rows';
import { commandTo } from '@app/feature/command-to';
import { DeviceResources } from '@app/feature/device-resources';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import { MXBDefs } from '@core/model/mxb-defs';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { Observable } from 'rxjs';
import { NotificationPlaces } from './notification-places';
import { SMS_MESSAGES, SMS_MODULE } from './sms-codes';

const { MXB_DEVICETYPE_SMSMODULE, MXB_DEVICETYPE_SMSMODULE3 } = MXBDefs.DeviceTypes;
const TYPES: readonly unknown[] = [MXB_DEVICETYPE_SMSMODULE, MXB_DEVICETYPE_SMSMODULE3];

/** The device on the bus that sends text messages; nothing where there is none. */
export const smsModuleOn = ({ busDevices }: QuarvDevice): MXBDeviceInfo | undefined =>
  busDevices.find(({ Type }) => TYPES.includes(Type));

export const smsModuleOf = (device: QuarvDevice) =>
  new DeviceResources(device, { ...SMS_MODULE, on: smsModuleOn(device) });

export const smsMessagesOf = (device: QuarvDevice) =>
  new NotificationPlaces(device, { ...SMS_MESSAGES, on: smsModuleOn(device) });

/** The module sends what it has stored in this place. */
export const sendTestSMS = (device: QuarvDevice, { resourceIndex }: Resource): Observable<true> =>
  commandTo(device, { code: 'MXB_SPECIALCODES_START', plus: 2057, on: smsModuleOn(device) }, 0, resourceIndex);
