import { createHash } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { GetDeviceClass, PRODUCT_IDS } from '@core/model/product-ids';
import { firmwareFile } from './firmware-file';
import { urlOf } from './servers';

/** Stands for the cloud service in builds for development. */
export const CLOUD_HOST = 'cloud.test';

const DATE = Date.UTC(2026, 10, 18) / 1000;
const { PRODUCTID_MEDRIX_4: MEDRIX_4 } = PRODUCT_IDS;
const ON_BUS = 255;

/** Newer firmware than that of the simulated devices. */
const NEWER = [
  { DeviceClass: GetDeviceClass(MEDRIX_4), ProductID: [MEDRIX_4], MxbDeviceType: [], Version: 754, name: 'MXBFILE-13' },
  { DeviceClass: ON_BUS, ProductID: [], MxbDeviceType: [2, 7], Version: 109, name: 'MXBFILE-06' },
];

const inEnglish = (Value: string) => [{ Language: 'EN', Value }];

const FILES = NEWER.map(({ name, ...entry }) => {
  const path = `/firmware/${name}_V${entry.Version}.mhx`;
  const content = firmwareFile(name, entry.Version);
  const Checksum = inEnglish(createHash('md5').update(content).digest('hex'));
  return {
    path,
    content,
    entry: { ...entry, Date: DATE, DownloadUrl: inEnglish(`https://${CLOUD_HOST}${path}`), Checksum },
  };
});

/** The firmware catalogue of the cloud, and the files that it names; false: for something else. */
export function answersCatalogue(request: IncomingMessage, response: ServerResponse): boolean {
  const { pathname } = urlOf(request);
  const isCatalogue = pathname === '/firmware/QuarvFirmwareCollection.json';
  const file = FILES.find(({ path }) => path === pathname);
  if (!isCatalogue && !file) return false;
  if (isCatalogue) response.writeHead(200, { 'content-type': 'application/json' });
  response.end(file?.content ?? JSON.stringify(collection()));
  return true;
}

const collection = () => ({
  version: 3,
  Timestamp: DATE,
  QuarvDevice: FILES.map(({ entry }) => entry),
  EspModule: {},
});
