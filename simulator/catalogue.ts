import { createHash } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { getDeviceClass, PRODUCT_IDS } from '@core/model/product-ids';
import { firmwareFile } from './firmware-file';
import { urlOf } from './servers';

/** Stands for the cloud service in builds for development. */
export const CLOUD_HOST = 'cloud.test';

const DATE = Date.UTC(2026, 10, 18) / 1000;
const { PRODUCTID_MEDRIX_4: MEDRIX_4 } = PRODUCT_IDS;
const ON_BUS = 255;

/** Newer firmware than that of the simulated devices. */
const NEWER = [
  { DeviceClass: getDeviceClass(MEDRIX_4), ProductID: [MEDRIX_4], MxbDeviceType: [], Version: 754, name: 'MXBFILE-13' },
  { DeviceClass: ON_BUS, ProductID: [], MxbDeviceType: [2, 7], Version: 109, name: 'MXBFILE-06' },
];

/** What is newest for the Wi-Fi modules, by their chips. */
export const MODULE_FIRMWARE = {
  ESP8266: { Version: 7613, image: Buffer.from([0xe9, 1, 2, 0x40, 0, 0xff, 0x82, 0x66]) },
  ESP32: { Version: 7613, image: Buffer.from([0xe9, 6, 2, 0x20, 0, 0xff, 0x32, 0x0d, 0x0a]) },
};

const inEnglish = (Value: string) => [{ Language: 'EN', Value }];

/** By their paths. */
const FILES: Record<string, string | Buffer> = {};

/** Offers a file, and tells what the catalogue says of it. */
function offer(name: string, content: string | Buffer) {
  const path = `/firmware/${name}`;
  FILES[path] = content;
  const Checksum = inEnglish(createHash('md5').update(content).digest('hex'));
  return { Date: DATE, DownloadUrl: inEnglish(`https://${CLOUD_HOST}${path}`), Checksum };
}

const offerModule = (chip: keyof typeof MODULE_FIRMWARE) => {
  const { Version, image } = MODULE_FIRMWARE[chip];
  return { Version, ...offer(`${chip}.bin`, image) };
};

const COLLECTION = {
  version: 3,
  Timestamp: DATE,
  QuarvDevice: NEWER.map(({ name, ...entry }) => ({
    ...entry,
    ...offer(`${name}_V${entry.Version}.mhx`, firmwareFile(name, entry.Version)),
  })),
  EspModule: { Firmware: { ESP8266: offerModule('ESP8266'), ESP32: offerModule('ESP32') } },
};

/** A file that the catalogue links to. */
export const fileAt = (url: string): string | Buffer | undefined => FILES[URL.parse(url)?.pathname ?? ''];

/** The firmware catalogue of the cloud, and the files that it names; false: for something else. */
export function answersCatalogue(request: IncomingMessage, response: ServerResponse): boolean {
  const { pathname } = urlOf(request);
  const isCatalogue = pathname === '/firmware/QuarvFirmwareCollection.json';
  if (!isCatalogue && !FILES[pathname]) return false;
  if (isCatalogue) response.writeHead(200, { 'content-type': 'application/json' });
  response.end(FILES[pathname] ?? JSON.stringify(COLLECTION));
  return true;
}
