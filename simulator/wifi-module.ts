import { createReadStream, existsSync } from 'node:fs';
import type { IncomingHttpHeaders, RequestListener, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { ApiAuth, ESPChipModel } from '@core/model/wifi-module';
import { MODULE_FIRMWARE } from './catalogue';
import type { DeviceState, Faults, Parameter, WebReply, WebRequest } from './device-types';
import { HostUpdate } from './host-update';
import { ADDRESS_AT_HOME, isKeyOf, NETWORKS_AROUND } from './home-networks';
import type { Memory } from './memory';
import { urlOf } from './servers';

/** The app as the page that a device serves, if it was built. */
const DEVICE_PAGE = 'out-device-page/index.html.gz';

const BASE_PATH = /^\/(api_wifi\/v1\/)?/;

const CORS_HEADERS = {
  'access-control-allow-origin': '*',
  'access-control-allow-methods': 'GET, POST',
  'access-control-allow-headers': 'authorization, cache-control, channel, content-type, method',
  'access-control-allow-private-network': 'true',
};

type Answer = (request: WebRequest) => WebReply | Promise<WebReply>;

/** Longer than the app waits for most answers, in milliseconds. */
const LATE = 10_000;

/** What the module itself answers, by the path below the base path. */
function answersOf(device: DeviceState, update: HostUpdate): Record<string, Answer> {
  const toAdmin =
    (answer: Answer): Answer =>
    (request) =>
      isAdmin(device, request.headers) ? answer(request) : 401;
  const ofUpdate = Object.entries(update.answers).map(([path, answer]) => [path, toAdmin(answer)]);
  return {
    status: ({ headers }) => JSON.stringify(status(device, headers, update)),
    wifi_scan: async () => {
      await pause(1000);
      return JSON.stringify(NETWORKS_AROUND);
    },
    wifi_config_test: toAdmin(async ({ body }) => {
      await pause(3000);
      const told = new URLSearchParams(body.toString());
      if (!isKeyOf(told.get('sta_ssid') ?? '', told.get('sta_passphrase') ?? '')) return 400;
      return JSON.stringify({ sta_ipa_addr: told.get('dhcp') === '1' ? ADDRESS_AT_HOME : told.get('sta_ipa_addr') });
    }),
    update: toAdmin(({ method, body }) => (method === 'POST' ? install(device, body) : '')),
    uploadwebcontent: toAdmin(({ body }) => (body.includes('name=""; filename="index.html.gz"') ? 'OK' : 500)),
    ...Object.fromEntries(ofUpdate),
  };
}

/** The web server of a device's Wi-Fi module, which also keeps the files of features. */
export class WifiModule {
  private readonly requests: string[] = [];
  private readonly answers: Record<string, Answer>;

  constructor(
    private readonly device: Memory,
    private readonly faults: Faults,
  ) {
    this.answers = answersOf(device, new HostUpdate(device, faults));
    device.report('moduleRequests', () => this.requests);
  }

  /** A number is the status of an error. Nothing: it stays silent. */
  async answer(path: string, request: WebRequest): Promise<WebReply | undefined> {
    if (path !== 'status') this.requests.push(`${request.method} ${path}`);
    const fault = this.faults.wifiModule[path];
    if (fault === 'silent') return undefined;
    const isFailing = fault === 'failing' || (typeof fault === 'number' && fault > 0);
    if (typeof fault === 'number') this.faults.wifiModule[path] = fault - 1;
    if (isFailing) return 500;
    if (fault === 'refusing') return '0';

    const reply = await (this.device.webPaths.get(path) ?? this.answers[path])?.(request);
    if (fault === 'late') await pause(LATE);
    if (fault === 'lost') return undefined;
    return fault === 'garbled' && typeof reply !== 'number' ? reply?.slice(0, -1) : reply;
  }

  knows(path: string): boolean {
    return !!this.answers[path] || this.device.webPaths.has(path);
  }
}

export function wifiModule(device: Memory, faults: Faults): RequestListener {
  const module = new WifiModule(device, faults);
  return async (request, response) => {
    if (request.method === 'OPTIONS') return void response.writeHead(204, CORS_HEADERS).end();
    const path = urlOf(request).pathname.replace(BASE_PATH, '');
    if (!module.knows(path)) return servePage(path, response);
    const { headers, method = 'GET' } = request;
    const reply = await module.answer(path, { method, headers, body: await buffer(request) });
    if (reply === undefined) return;
    const isError = typeof reply === 'number';
    response.writeHead(isError ? reply : 200, CORS_HEADERS).end(isError ? undefined : reply);
  };
}

/** The page is one packed file; the module has no other. */
function servePage(path: string, response: ServerResponse): void {
  if (path || !existsSync(DEVICE_PAGE)) return void response.writeHead(404).end();
  response.writeHead(200, { 'content-type': 'text/html', 'content-encoding': 'gzip' });
  createReadStream(DEVICE_PAGE).pipe(response);
}

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

function isAdmin(device: DeviceState, { authorization }: IncomingHttpHeaders): boolean {
  const password = device.get(device.code('WIFI_WEBINTERFACEADMIN')) || new ApiAuth().authPassphrase;
  return authorization === `Basic ${btoa(`admin:${password}`)}`;
}

/** Takes the image of its own chip, in a form of one file without a field name, and is away for a moment then. */
function install(device: DeviceState, form: Buffer): WebReply {
  const isNewerChip = device.get(device.code('WIFI_ESPCHIPMODEL')) === ESPChipModel.CHIP_ESP32;
  const { image, Version } = MODULE_FIRMWARE[isNewerChip ? 'ESP32' : 'ESP8266'];
  if (!form.includes('name=""; filename="firmware.bin"') || !form.includes(image)) return 500;
  device.restartNetwork();
  device.set(device.code('WIFI_FIRMWAREVERSION'), Version);
  return 'OK';
}

/** Tells which device the module belongs to. Only the newer chip has a WebSocket port of its own. */
function status(device: DeviceState, { host = '' }: IncomingHttpHeaders, update: HostUpdate) {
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
      FirmwareVersion: update.isErased ? 0 : valueOf('FIRMWAREVERSION'),
      ProductID: valueOf('PRODUCTID'),
      Serialnumber: valueOf('SERIALNUMBER'),
      MACaddress: '02:00:00:00:00:01',
      myQuarv_ID: valueOf('MYQUARV_ID'),
      myQuarv_Props: valueOf('MYQUARV_PROPS'),
    },
    // Who has the page from the simulated module itself finds the WebSocket there too.
    NetworkServices: { mDNS: { ws: Number(/^localhost:(\d+)$/.exec(host)?.[1]) || (isNewerChip ? 81 : 80) } },
    QuarvDeviceFirmwareUpdate: { StatusModuleUpdateFirmwareHost: update.code },
  };
}
