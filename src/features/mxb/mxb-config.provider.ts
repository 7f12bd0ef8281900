import { DeviceResources } from '@app/feature/device-resources';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { ConfigForm } from './config/config-form';
import { CONFIG_FORMS } from './config/config-forms';

/** How a device on the bus is set up, if it can be. */
export function configFormOf(device: QuarvDevice, on: MXBDeviceInfo): ConfigForm {
  const make = CONFIG_FORMS[on.Type ?? -1];
  if (!make) throw new Error(`a bus device of type ${on.Type} has no settings`);
  return make(getValidationParas(device), on);
}

/** The settings of a device on the bus, by the table of its form. */
export const configOf = (device: QuarvDevice, { table }: ConfigForm, on: MXBDeviceInfo) =>
  new DeviceResources(device, { ...table, on });
