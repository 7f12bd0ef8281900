import { convertMyQuarvPropsWordToStruct } from '@core/link/myquarv-props';
import { CONSTANTS } from './constants';
import type { QuarvDevice } from './quarv-device';
import { isValidPort } from './validation-predicates';
import { ESPChipModel, type ModuleType } from './wifi-module';

/** What a device's Wi-Fi module tells of itself and of the device behind it. */
export interface Status {
  Module: { module_type?: ModuleType; WiFiFirmwareVersion?: number; espChipModel?: ESPChipModel };
  /** Empty when the module doesn't know its device. */
  ConnectedDevice: {
    FirmwareVersion?: number;
    ProductID?: number;
    Serialnumber?: number;
    myQuarv_ID?: number;
    myQuarv_Props?: number;
  };
  NetworkServices: { mDNS: { /** The port of its WebSocket. */ ws: number } };
  /** How far it is with a new firmware for its device. Absent: it can't update that. */
  QuarvDeviceFirmwareUpdate?: { StatusModuleUpdateFirmwareHost: number };
}

const DEFAULT_PORT = Number(CONSTANTS.ESP8266_WS_SERVER_PORT);

/** Reads a module's answer. Some modules write broken JSON, of which the most important values are still taken. */
export function getApiWiFiStatus(answer: string): Status {
  const { Module, ConnectedDevice, NetworkServices, QuarvDeviceFirmwareUpdate }: Partial<Status> =
    parsed(answer) ?? salvaged(answer);
  const ws = Number(NetworkServices?.mDNS?.ws);
  return {
    Module: { ...Module },
    ConnectedDevice: ConnectedDevice?.FirmwareVersion ? ConnectedDevice : {},
    NetworkServices: { mDNS: { ws: isValidPort(ws) ? ws : DEFAULT_PORT } },
    ...(QuarvDeviceFirmwareUpdate && { QuarvDeviceFirmwareUpdate }),
  };
}

function parsed(answer: string): Partial<Status> | undefined {
  try {
    return JSON.parse(answer) ?? {};
  } catch {
    return undefined;
  }
}

/** The port comes first in an answer: without it nothing else can be trusted. */
function salvaged(answer: string): Partial<Status> {
  const after = (key: string) => Number(new RegExp(`${key}(.*?)(?:[,}]|$)`, 's').exec(answer)?.[1]) || undefined;
  const ws = after('"mDNS":*."ws":');
  if (!ws) return {};
  const FirmwareVersion = after('"FirmwareVersion":');
  const ProductID = FirmwareVersion && after('"ProductID":');
  return { NetworkServices: { mDNS: { ws } }, ConnectedDevice: { FirmwareVersion, ProductID } };
}

/** Tells a new device object what the module knows; what it doesn't know is read from the device. */
export function updateQuarvDeviceWithApiWiFiStatus(device: QuarvDevice, status: Status): void {
  const { Module, ConnectedDevice } = status;
  device.firmwareVersion = ConnectedDevice.FirmwareVersion || undefined;
  device.productId = ConnectedDevice.ProductID || undefined;
  device.wifiFirmwareVersion = Module.WiFiFirmwareVersion || undefined;
  device.serialNumber = ConnectedDevice.Serialnumber ?? 0;
  device.myQuarvID = ConnectedDevice.myQuarv_ID ?? 0;
  device.myQuarvProps = convertMyQuarvPropsWordToStruct(ConnectedDevice.myQuarv_Props ?? 0);
  device.espChipModel = chipOf(status);
}

/** One of the two for which there are firmware files. */
export function chipOf({ Module, NetworkServices }: Status): ESPChipModel {
  const isNewer = Module.espChipModel
    ? Module.espChipModel === ESPChipModel.CHIP_ESP32
    : NetworkServices.mDNS.ws === Number(CONSTANTS.ESP32_WS_SERVER_PORT);
  return isNewer ? ESPChipModel.CHIP_ESP32 : ESPChipModel.CHIP_ESP8266;
}

/** At this code of an update the module writes its device, which must not be disturbed and wouldn't answer. */
export const isWriting = (code = 0): boolean => code >= 200 && code < 499;
