import { TestBed } from '@angular/core/testing';
import type { ManagedDevice } from '@core/model/managed-device';
import { getApiWiFiStatus } from '@core/model/wifi-module-status';
import { of } from 'rxjs';
import { expect, it } from 'vitest';
import { DeviceConnection } from './device-connection';
import { QuarvManagedDevicesProvider } from './managed-devices.provider';
import { WebinterfaceDevice } from './webinterface-device';
import { WifiModuleApi } from './wifi-module-api';

it('keeps one entry for the device that serves the page, which gets its model once that is known', async () => {
  const list: ManagedDevice[] = [];
  const devices = {
    getDevices: () => structuredClone(list),
    addDevice: (record: ManagedDevice) => list.push({ ...record, ID: list.length }) - 1,
    updateDevice: async (id: number, changes: Partial<ManagedDevice>) => Object.assign(list[id]!, changes),
  };
  const answers: unknown[] = [
    undefined,
    { NetworkServices: { mDNS: { ws: 81 } } },
    { ConnectedDevice: { FirmwareVersion: 754, ProductID: 63 }, NetworkServices: { mDNS: { ws: 81 } } },
  ];
  const products = [undefined, 118];
  const checkDeviceConnectionAndGetStatus = async () => {
    const answer = answers.shift();
    return answer && getApiWiFiStatus(JSON.stringify(answer));
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: QuarvManagedDevicesProvider, useValue: devices },
      { provide: WifiModuleApi, useValue: { checkDeviceConnectionAndGetStatus } },
      { provide: DeviceConnection, useValue: { beside: () => of(products.shift()) } },
    ],
  });
  const page = TestBed.inject(WebinterfaceDevice);
  const loaded: unknown[] = [];
  for (let starts = 0; starts < 3; starts++) {
    const id = await page.load();
    loaded.push([id, list[0]!.DeviceModel, list[0]!.Port]);
  }
  // The controller, of which nothing is known; a luminaire; a newer controller.
  expect(loaded).toEqual([
    [0, 0, '80'],
    [0, 14, '81'],
    [0, 15, '81'],
  ]);
  expect(list).toHaveLength(1);
});
