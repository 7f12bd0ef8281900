import type { IncomingHttpHeaders, RequestListener } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { ApiAuth, ESPChipModel } from '@core/model/wifi-module';
import { MODULE_FIRMWARE } from './catalogue';
import type { DeviceState, Faults, Parameter, WebReply, WebRequest } from './device-types';
import { ADDRESS_AT_HOME, isKeyOf, NETWORKS_AROUND } from './home-networks';
import type { Memory } from './memory';
import { urlOf } from './servers';
import { serveFile } from './static-files';

/** The app as the page that a device serves, if it was built. */
const DEVICE_PAGE = 'out-device-page';

const BASE_PATH = /^\/(api_wifi\/v1\/)?/;

const CORS_HEADERS = {
  'access-control-allow-origin': '*',
  'access-control-allow-methods': 'GET, POST',
  'access-control-allow-headers': 'authorization, cache-control, channel, content-type, method',
  'access-control-allow-private-network': 'true',
};

/** What the module itself answers, by the path below the base path. */
const ANSWERS: Record<string, (device: DeviceState, request: WebRequest) => WebReply | Promise<WebReply>> = {
  status: (device, { headers }) => JSON.stringify(status(device, headers)),
  wifi_scan: async () => {
    await pause(1000);
    return JSON.stringify(NETWORKS_AROUND);
  },
  wifi_config_test: async (device, { headers, body }) => {
    if (!isAdmin(device, headers)) return 401;
    await pause(3000);
    const told = new URLSearchParams(body.toString());
    if (!isKeyOf(told.get('sta_ssid') ?? '', told.get('sta_passphrase') ?? '')) return 400;
    return JSON.stringify({ sta_ipa_addr: told.get('dhcp') === '1' ? ADDRESS_AT_HOME : told.get('sta_ipa_addr') });
  },
  update: (device, { method, headers, body }) => {
    if (!isAdmin(device, headers)) return 401;
    return method === 'POST' ? update(device, body) : '';
  },
};

/** The web server of a device's Wi-Fi module, which also keeps the files of features. */
export function wifiModule(device: Memory, faults: Faults): RequestListener {
  const requests: string[] = [];
  device.report('moduleRequests', () => requests);
  return async (request, response) => {
    if (request.method === 'OPTIONS') return void response.writeHead(204, CORS_HEADERS).end();
    const path = urlOf(request).pathname.replace(BASE_PATH, '');
    if (path !== 'status') requests.push(`${request.method} ${path}`);
    const fault = faults.wifiModule[path];
    if (fault === 'silent') return;
    const fail = (status: number) => void response.writeHead(status, CORS_HEADERS).end();
    const isFailing = fault === 'failing' || (typeof fault === 'number' && fault > 0);
    if (typeof fault === 'number') faults.wifiModule[path] = fault - 1;
    if (isFailing) return fail(500);

    if (!ANSWERS[path] && !device.webPaths.has(path)) return serveFile(DEVICE_PAGE, request, response);
    const { headers, method = 'GET' } = request;
    const asked = { method, headers, body: await buffer(request) };
    const ofFeature = device.webPaths.get(path);
    const reply = await (fault === 'refusing' ? '0' : (ofFeature?.(asked) ?? ANSWERS[path]!(device, asked)));
    if (typeof reply === 'number') return fail(reply);
    response.writeHead(200, CORS_HEADERS).end(fault === 'garbled' ? reply.slice(0, -1) : reply);
  };
}

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

function isAdmin(device: DeviceState, { authorization }: IncomingHttpHeaders): boolean {
  const password = device.get(device.code('WIFI_WEBINTERFACEADMIN')) || new ApiAuth().authPassphrase;
  return authorization === `Basic ${btoa(`admin:${password}`)}`;
}

/** Takes the image of its own chip, in a form of one file without a field name, and is away for a moment then. */
function update(device: DeviceState, form: Buffer): WebReply {
  const isNewerChip = device.get(device.code('WIFI_ESPCHIPMODEL')) === ESPChipModel.CHIP_ESP32;
  const { image, Version } = MODULE_FIRMWARE[isNewerChip ? 'ESP32' : 'ESP8266'];
  if (!form.includes('name=""; filename="firmware.bin"') || !form.includes(image)) return 500;
  device.restartNetwork();
  device.set(device.code('WIFI_FIRMWAREVERSION'), Version);
  return 'OK';
}

/** Tells which device the module belongs to. Only the newer chip has a WebSocket port of its own. */
function status(device: DeviceState, { host = '' }: IncomingHttpHeaders) {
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
    // Who has the page from the simulated module itself finds the WebSocket there too.
    NetworkServices: { mDNS: { ws: Number(/^localhost:(\d+)$/.exec(host)?.[1]) || (isNewerChip ? 81 : 80) } },
    QuarvDeviceFirmwareUpdate: { StatusModuleUpdateFirmwareHost: 0 },
  };
}
