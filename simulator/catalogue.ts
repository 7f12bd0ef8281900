import { createHash } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { GetDeviceClass, PRODUCT_IDS } from '@core/model/product-ids';
import { urlOf } from './servers';

/** Stands for the cloud service in builds for development. */
export const CLOUD_HOST = 'cloud.test';

const FILE = '/firmware/Medrix4_V754.mhx';
const FILE_CONTENT = 'S0030000FC\nS9030000FC\n';
const DATE = Date.UTC(2026, 10, 18) / 1000;

/** The firmware catalogue of the cloud, with a newer firmware for the simulated controllers; false: for something else. */
export function answersCatalogue(request: IncomingMessage, response: ServerResponse): boolean {
  const { pathname } = urlOf(request);
  const isCatalogue = pathname === '/firmware/QuarvFirmwareCollection.json';
  if (!isCatalogue && pathname !== FILE) return false;
  if (isCatalogue) response.writeHead(200, { 'content-type': 'application/json' });
  response.end(isCatalogue ? JSON.stringify(collection()) : FILE_CONTENT);
  return true;
}

function collection() {
  const inEnglish = (value: string) => [{ Language: 'EN', Value: value }];
  const checksum = createHash('md5').update(FILE_CONTENT).digest('hex');
  const file = { Date: DATE, DownloadUrl: inEnglish(`https://${CLOUD_HOST}${FILE}`), Checksum: inEnglish(checksum) };
  const medrix4 = PRODUCT_IDS.PRODUCTID_MEDRIX_4;
  return {
    version: 3,
    Timestamp: DATE,
    QuarvDevice: [
      { ...file, DeviceClass: GetDeviceClass(medrix4), ProductID: [medrix4], MxbDeviceType: [], Version: 754 },
    ],
    EspModule: {},
  };
}
