import { chromium, type Page } from '@playwright/test';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { CONSTANTS } from '@core/model/constants';
import { SensorType } from '@core/model/sensor-type';
import { unwrapBulkFrame } from '@simulator/cloud-message';
import { startDevice } from '@simulator/device';
import { developmentServer } from '@simulator/development-server';
import type { Feature, SimulatedDevice } from '@simulator/device-types';
import { sensors } from '@simulator/features/sensors';
import { switches } from '@simulator/features/switches';
import { timers } from '@simulator/features/timers';
import { Fleet, type FleetEntry } from '@simulator/fleet';
import { listen } from '@simulator/servers';
import { chromiumPath } from '../../chromium.mjs';
import { build } from '../build';
import { threadTimes } from '../thread-times';

const SENSORS = 32;
const CHANNELS = 64;
const HOST = '10.0.0.1';
const PORT = '81';
/** How often the tiles show new values. */
const PERIOD = 5;
const PERIODS = 6;

/** How much a slow phone has to do at a time for the largest board, and what the board asks of the device. */
export async function measure() {
  const device = await startDevice({ features: [sensors, timers, switches, everythingInUse] });
  const fleet = new Fleet();
  fleet.info.addresses[`${HOST}:${PORT}`] = device.webSocketPort;
  const server = developmentServer(fleet, [], build('board', '--configuration', 'browser-tests'));
  const browser = await chromium.launch({ executablePath: chromiumPath() });
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    await page.goto(`http://localhost:${await listen(server)}/?ionic:mode=md`);
    await openBoard(page, device);
    await page.waitForTimeout(2 * PERIOD * 1000);

    device.log.length = 0;
    const { longest } = await threadTimes(browser, page, () => page.waitForTimeout(PERIODS * PERIOD * 1000));
    const asked = codesAsked(device);
    const shown = `${await page.locator('arc-gauge').count()} sensors and ${await page.locator('app-switch-row').count()} channels`;
    return {
      [`longest script task while the board shows ${shown} live, at a quarter of the speed`]: `${longest.toFixed()} ms`,
      [`codes read in each ${PERIOD} s for all that is on the screen`]: (asked.length / PERIODS).toFixed(),
      'different ones among them': `${new Set(asked).size}`,
    };
  } finally {
    await browser.close();
    server.close();
    await device.stop();
  }
}

/** Gives the controller as many sensors and channels as it can have, each of them with something to tell. */
const everythingInUse: Feature = (device) => {
  for (let index = 6; index < SENSORS; index++) {
    device.set(device.code('SENSORPARA1_SENSORTYPE', index), SensorType.TEMP);
    device.set(device.code('SENSORPARA1_PROPS', index), 1);
    device.set(device.code('SENSORPARA1_DESVALUE', index), 250);
    device.set(device.code('SENSORPARA1_ALARMDEVIATION', index), 20);
    const reading = () => 250 + Math.round(20 * Math.sin(Date.now() / 5000 + index));
    device.define(device.code('SENSORPARA1_ACTVALUE', index), reading);
  }
  device.set(device.code('GETSWITCHCOUNT'), CHANNELS);
  const alwaysOn = DEVICE_DEFS.SPF_PERMANENT << 11;
  for (let index = 0; index < CHANNELS; index++) device.set(device.code('SWITCHPLUG1_FUNCTION', index), alwaysOn);
};

/** Connects the device and puts all its tiles on the board. */
async function openBoard(page: Page, { cloudId, serialNumber }: SimulatedDevice): Promise<void> {
  const entry: FleetEntry = {
    name: 'Public aquarium',
    productId: 0,
    deviceModel: CONSTANTS.DEVICEMODEL_MEDRIX4,
    cloudId,
    serialNumber,
    host: HOST,
    port: PORT,
    connectionType: 0,
    communicationProtocol: 2,
  };
  await page.waitForFunction(() => 'remote' in globalThis && remote.navigation.top?.page.name === 'devices');
  await page.evaluate((entry) => void remote.addDevice(entry), entry);
  await page.getByRole('button', { name: entry.name }).first().click();
  await page.getByRole('button', { name: 'Edit dashboard' }).click();
  await page.getByRole('button', { name: 'Add Tiles' }).click();
  const tiles = page.getByRole('checkbox');
  await tiles.first().waitFor();
  for (const tile of await tiles.all()) await tile.click();
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await page.getByRole('button', { name: 'Save' }).click();
  await page.locator('app-tile-card').first().waitFor();
  while (await page.locator('app-tile-card ion-spinner').count()) await page.waitForTimeout(500);
}

/** Every code of every request that the device has received, but for the signs of life of an idle link. */
function codesAsked({ log }: SimulatedDevice): number[] {
  return log
    .filter(({ direction }) => direction === 'in')
    .flatMap(({ bytes }) => {
      const message = unwrapBulkFrame(bytes);
      if (!message) return [];
      const words = new DataView(message.buffer, message.byteOffset + 10);
      return Array.from({ length: message[9]! }, (_, i) => words.getUint16(2 * i, true));
    })
    .filter((code) => code !== 0);
}
