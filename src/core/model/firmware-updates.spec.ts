import { expect, it } from 'vitest';
import { CONSTANTS as c } from './constants';
import {
  isNetworkModuleFirmwareUpdateInAppAvailable,
  isQuarvDeviceFirmwareUpdateAvailable,
  isQuarvDeviceFirmwareUpdateOfferable,
} from './firmware-updates';
import { ManagedDevice } from './managed-device';
import { ESPChipModel } from './wifi-module';

const record = (DeviceModel: number, more: Partial<ManagedDevice> = {}) =>
  Object.assign(new ManagedDevice(), { DeviceModel, ...more });

it.each([
  // model, device with the older module, unconnected, its module seen to be the newer one, the module itself
  ['a Medrix 4', record(c.DEVICEMODEL_MEDRIX4), false, false, true, true],
  ['a Medrix 4.1', record(c.DEVICEMODEL_MEDRIX41), true, true, true, true],
  ['an older small controller', record(c.DEVICEMODEL_MEDRIX_REZUREDE, { ProductID: 24 }), false, false, true, true],
  ['a newer small controller', record(c.DEVICEMODEL_MEDRIX_REZUREDE, { ProductID: 69 }), false, true, true, true],
  ['a Lirra KQ7', record(c.DEVICEMODEL_LIRRAKQ7), false, false, false, true],
  ['a wired controller', record(c.DEVICEMODEL_MEDRIX3), false, false, false, false],
  ['a cloud device', record(c.DEVICEMODEL_MEDRIX41, { MyQuarvDevice: true }), false, false, false, false],
])('offers what works with %s', (_, device, connected, offered, offeredWithNewer, module) => {
  const older = { espChipModel: ESPChipModel.CHIP_ESP8266 };
  expect([
    isQuarvDeviceFirmwareUpdateAvailable(device, older),
    isQuarvDeviceFirmwareUpdateOfferable(device),
    isQuarvDeviceFirmwareUpdateOfferable(device, true),
    isNetworkModuleFirmwareUpdateInAppAvailable(device),
  ]).toEqual([connected, offered, offeredWithNewer, module]);
});
