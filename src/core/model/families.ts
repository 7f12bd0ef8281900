import type { DeviceServices } from '@core/link/device-services';
import { map, type Observable, switchMap } from 'rxjs';
import { DODEV_DEFS } from './codes/device-defs';
import { Family } from './family';
import { familyOfModel } from './family-of-model';
import { supports } from './limits/supports';
import type { ManagedDevice } from './managed-device';
import { QuarvDevice } from './quarv-device';
import { readParameters } from './read-parameters';

function ofFamily<F extends Family>(family: F) {
  return class extends QuarvDevice {
    declare readonly family: F;

    constructor(record: ManagedDevice, readWrite: boolean, services: DeviceServices) {
      super(family, record, readWrite, services);
    }
  };
}

// What the families have in common is told by tables: those beside this file and the device codes.
export class QuarvDeviceMedrix4 extends ofFamily(Family.Medrix4) {}
export class QuarvDeviceMedrix3 extends ofFamily(Family.Medrix3) {}
export class QuarvDeviceMedrixMini extends ofFamily(Family.MedrixMini) {}
export class QuarvDeviceLirraKQ7xxx extends ofFamily(Family.KQ7) {}
export class QuarvDeviceLirraKQ8xxx extends ofFamily(Family.KQ8) {}
export class QuarvDeviceZuzud3 extends ofFamily(Family.Zuzud3) {}

export class QuarvDeviceRoder2 extends ofFamily(Family.Roder2) {
  /** One of the `WIFIMODULETYPE_` constants: the two modules have different network settings. */
  wiFiModuleType: number = DODEV_DEFS.WIFIMODULETYPE_HYFLY;

  override loadDetailedSystemInformation(): Observable<true> {
    return super.loadDetailedSystemInformation().pipe(switchMap(() => this.applyWiFiModuleType()));
  }

  /** Devices too old to tell their module have the older one. */
  private applyWiFiModuleType(): Observable<true> {
    const tellsType = supports(this, 'general', 'ntpMinFirmware');
    return readParameters(this, { type: tellsType && 'WIFIMODULETYPE' }).pipe(
      map(({ type }) => {
        this.wiFiModuleType = type?.dataUnsigned ?? this.wiFiModuleType;
        return true;
      }),
    );
  }
}

const FAMILY_CLASSES = {
  [Family.Roder2]: QuarvDeviceRoder2,
  [Family.Medrix4]: QuarvDeviceMedrix4,
  [Family.Medrix3]: QuarvDeviceMedrix3,
  [Family.KQ7]: QuarvDeviceLirraKQ7xxx,
  [Family.MedrixMini]: QuarvDeviceMedrixMini,
  [Family.Zuzud3]: QuarvDeviceZuzud3,
  [Family.KQ8]: QuarvDeviceLirraKQ8xxx,
};

/** Opens the link to a device of the user's list; `readWrite` says whether the user may write to it. */
export function createQuarvDevice(record: ManagedDevice, readWrite: boolean, services: DeviceServices): QuarvDevice {
  const family = familyOfModel(record.DeviceModel);
  if (family === undefined) throw new Error(`no device model ${record.DeviceModel}`);
  return new FAMILY_CLASSES[family](record, readWrite, services);
}
