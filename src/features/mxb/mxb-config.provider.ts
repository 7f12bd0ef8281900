import { type Age, DeviceResources, type Extent, type Listed } from '@app/feature/device-resources';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import type { QuarvDevice } from '@core/model/quarv-device';
import { type Observable, switchMap } from 'rxjs';
import type { ConfigForm, ConfigRecord } from './config/config-form';
import { CONFIG_FORMS } from './config/config-forms';

/** How a device on the bus is set up, if it can be. */
export function configFormOf(device: QuarvDevice, on: MXBDeviceInfo): ConfigForm {
  const make = CONFIG_FORMS[on.Type ?? -1];
  if (!make) throw new Error(`a bus device of type ${on.Type} has no settings`);
  return make(getValidationParas(device), on);
}

/** The settings of a device on the bus, by the table of its form. */
export class MXBConfig extends DeviceResources<ConfigRecord> {
  constructor(
    device: QuarvDevice,
    { table }: ConfigForm,
    private readonly on: MXBDeviceInfo,
  ) {
    super(device, { ...table, on });
  }

  /** Another phone may have assigned devices anew: then another one would answer. */
  override read(one: Listed<ConfigRecord>, extent: Extent, age?: Age): Observable<ConfigRecord> {
    return this.device.checkBusDevice(this.on.deviceIndex ?? 0).pipe(switchMap(() => super.read(one, extent, age)));
  }
}
