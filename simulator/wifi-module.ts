import type { RequestListener } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { ESPChipModel } from '@core/model/wifi-module';
import type { DeviceState, Faults, Parameter } from './device-types';
import type { Memory } from './memory';
import { urlOf } from './servers';

const BASE_PATH = /^\/(api_wifi\/v1\/)?/;

const CORS_HEADERS = {
  'access-control-allow-origin': '*',
  'access-control-allow-methods': 'GET, POST',
  'access-control-allow-headers': 'authorization, cache-control, channel, content-type, method',
  'access-control-allow-private-network': 'true',
};

/** What the module itself answers, by the path below the base path. */
const ANSWERS: Record<string, (device: DeviceState) => unknown> = { status };

/** The web server of a device's Wi-Fi module, which also keeps the files of features. */
export function wifiModule(device: Memory, faults: Faults): RequestListener {
  return async (request, response) => {
    if (request.method === 'OPTIONS') return void response.writeHead(204, CORS_HEADERS).end();
    const path = urlOf(request).pathname.replace(BASE_PATH, '');
    const fault = faults.wifiModule[path];
    if (fault === 'silent') return;
    const fail = (status: number) => void response.writeHead(status, CORS_HEADERS).end();
    const isFailing = fault === 'failing' || (typeof fault === 'number' && fault > 0);
    if (typeof fault === 'number') faults.wifiModule[path] = fault - 1;
    if (isFailing) return fail(500);

    const ofFeature = device.webPaths.get(path);
    if (ofFeature) {
      const body = await buffer(request);
      const reply = fault === 'refusing' ? '0' : ofFeature({ headers: request.headers, body });
      return typeof reply === 'number' ? fail(reply) : void response.writeHead(200, CORS_HEADERS).end(reply);
    }
    const answer = ANSWERS[path];
    if (!answer) return fail(404);
    const text = JSON.stringify(answer(device));
    response.writeHead(200, { ...CORS_HEADERS, 'content-type': 'application/json' });
    response.end(fault === 'garbled' ? text.slice(0, -1) : text);
  };
}

/** Tells which device the module belongs to. Only the newer chip has a WebSocket port of its own. */
function status(device: DeviceState) {
  const valueOf = (parameter: Parameter) => device.get(device.code(parameter));
  const espChipModel = valueOf('WIFI_ESPCHIPMODEL') ?? ESPChipModel.CHIP_ESP8266;
  const isNewerChip = espChipModel !== ESPChipModel.CHIP_ESP8266;
  return {
    Module: {
      ...(isNewerChip && { module_type: 0 }),
      WiFiFirmwareVersion: valueOf('WIFI_FIRMWAREVERSION'),
      espChipModel,
    },
    ConnectedDevice: {
      FirmwareVersion: valueOf('FIRMWAREVERSION'),
      ProductID: valueOf('PRODUCTID'),
      Serialnumber: valueOf('SERIALNUMBER'),
      MACaddress: '02:00:00:00:00:01',
      myQuarv_ID: valueOf('MYQUARV_ID'),
      myQuarv_Props: valueOf('MYQUARV_PROPS'),
    },
    NetworkServices: { mDNS: { ws: isNewerChip ? 81 : 80 } },
    QuarvDeviceFirmwareUpdate: { StatusModuleUpdateFirmwareHost: 0 },
  };
}
