// @vitest-environment node

import { expect, it } from 'vitest';
import type { QuarvDevice } from './quarv-device';
import { ESPChipModel } from './wifi-module';
import { getApiWiFiStatus, updateQuarvDeviceWithApiWiFiStatus } from './wifi-module-status';

const { CHIP_ESP8266, CHIP_ESP32, CHIP_ESP32S3 } = ESPChipModel;
const known = { FirmwareVersion: 753, ProductID: 23, Serialnumber: 5 };
const onPort = (ws: number) => ({ NetworkServices: { mDNS: { ws } } });

it.each([
  ['whole', JSON.stringify({ ConnectedDevice: known, ...onPort(81) }), 81, known],
  ['without a port', JSON.stringify({ ConnectedDevice: known }), 80, known],
  [
    'that knows no device',
    JSON.stringify({ ConnectedDevice: { ...known, FirmwareVersion: 0 }, ...onPort(81) }),
    81,
    {},
  ],
  ['with a port that there is not', JSON.stringify(onPort(70000)), 80, {}],
  ['empty', 'null', 80, {}],
  [
    'with broken JSON',
    '{"mDNS":{"ws":81},"WiFiFirmwareVersion":7613,"FirmwareVersion":753,"ProductID":23',
    81,
    { FirmwareVersion: 753, ProductID: 23 },
  ],
  ['with broken JSON and no port', '{"FirmwareVersion":753,"ProductID":23', 80, {}],
])('reads the status of a module: %s', (_, answer, port, device) => {
  const { NetworkServices, ConnectedDevice } = getApiWiFiStatus(answer);
  expect([NetworkServices.mDNS.ws, ConnectedDevice]).toEqual([port, device]);
});

it.each([
  [CHIP_ESP32, 80, CHIP_ESP32],
  [CHIP_ESP32S3, 81, CHIP_ESP8266],
  [undefined, 81, CHIP_ESP32],
  [undefined, 80, CHIP_ESP8266],
])('tells a device object its chip, and forgets what the module no longer knows: %s', (espChipModel, ws, chip) => {
  const device = { serialNumber: 7, firmwareVersion: 700 } as QuarvDevice;
  const ConnectedDevice = { ...known, Serialnumber: undefined, myQuarv_Props: 3 };
  updateQuarvDeviceWithApiWiFiStatus(device, { Module: { espChipModel }, ConnectedDevice, ...onPort(ws) });
  expect(device).toMatchObject({ firmwareVersion: 753, productId: 23, serialNumber: 0, espChipModel: chip });
  expect(device.myQuarvProps).toMatchObject({ Enabled: true, ReadWrite: true });
});

it('tells how far a module is with a firmware for its device', () => {
  const QuarvDeviceFirmwareUpdate = { StatusModuleUpdateFirmwareHost: 400 };
  expect(getApiWiFiStatus(JSON.stringify({ QuarvDeviceFirmwareUpdate }))).toMatchObject({ QuarvDeviceFirmwareUpdate });
  expect(getApiWiFiStatus('{}')).not.toHaveProperty('QuarvDeviceFirmwareUpdate');
});
