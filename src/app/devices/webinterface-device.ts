import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, timeout } from 'rxjs';
import { CONSTANTS } from '@core/model/constants';
import { getModelOfProduct } from '@core/model/device-models';
import type { ManagedDevice } from '@core/model/managed-device';
import { DeviceConnection } from './device-connection';
import { QuarvManagedDevicesProvider } from './managed-devices.provider';
import { newDevice } from './new-device';
import { WifiModuleApi } from './wifi-module-api';

/** Of the page that a device serves: finds out which device that is, and keeps one entry for it in the list. */
@Injectable({ providedIn: 'root' })
export class WebinterfaceDevice {
  private readonly devices = inject(QuarvManagedDevicesProvider);
  private readonly modules = inject(WifiModuleApi);
  private readonly connection = inject(DeviceConnection);

  /** Returns the entry's id. As long as the device doesn't tell its model, the entry keeps the one that it has. */
  async load(): Promise<number> {
    const { host, hostname: Host } = location;
    const known = this.devices.getDevices().find((device) => device.Host === Host);
    const record = known ?? Object.assign(newDevice(), { Host, DisplayName: 'Webinterface' });
    const status = await this.modules.checkDeviceConnectionAndGetStatus(host);
    if (status) record.Port = String(status.NetworkServices.mDNS.ws);
    const productId = status?.ConnectedDevice.ProductID ?? (await this.askDevice(record));
    const ID = record.ID ?? this.devices.addDevice(record);
    await this.devices.updateDevice(ID, {
      Port: record.Port,
      DeviceModel: getModelOfProduct(productId)?.ID ?? record.DeviceModel,
      WebinterfaceTimestamp: Math.floor(Date.now() / 1000),
    });
    return ID;
  }

  private askDevice(record: ManagedDevice): Promise<number | undefined> {
    const identified = this.connection.beside(record, (device) => device.identify().pipe(map(() => device.productId)));
    return firstValueFrom(identified.pipe(timeout(CONSTANTS.CONNECT_TIMEOUT_DELAY))).catch(() => undefined);
  }
}
