import { firstValueFrom, of } from 'rxjs';
import type { DeviceConnection } from '@app/devices/device-connection';
import { familyOfModel } from '@core/model/family-of-model';
import { supports } from '@core/model/limits/supports';
import type { ManagedDevice } from '@core/model/managed-device';
import { overOwnLink } from './own-link';

/** Of these devices the ones whose firmware can send push messages, with its version. A device that is silent isn't among them. */
export async function capableDevices(
  connection: DeviceConnection,
  devices: readonly ManagedDevice[],
): Promise<ManagedDevice[]> {
  const asked = devices.map(async (device) => {
    const version = overOwnLink(connection, device, ({ firmwareVersion }) => of(firmwareVersion));
    const Firmwareversion = await firstValueFrom(version).catch(() => undefined);
    const known = { family: familyOfModel(device.DeviceModel)!, firmwareVersion: Firmwareversion };
    return supports(known, 'pushNotificationsValidation', 'minFirmware') ? [{ ...device, Firmwareversion }] : [];
  });
  return (await Promise.all(asked)).flat();
}
