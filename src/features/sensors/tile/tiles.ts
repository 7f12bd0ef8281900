import type { TileKind } from '@app/feature/tile-kind';
import { Family, isDosingPump } from '@core/model/family';
import { PRODUCT_IDS } from '@core/model/product-ids';
import type { QuarvDevice } from '@core/model/quarv-device';
import { SensorsPage, SensorTabsPage } from '../pages';
import { keepsMeasurements } from '../sensor-codes';
import { sensorsSource } from './sensors-source';
import { SensorsTile } from './sensors-tile';
import { temperatureSource } from './temperature-source';
import { TemperatureTile } from './temperature-tile';

/** Among the small controllers only these have sensors. */
const SMALL_WITH_SENSORS: unknown[] = [PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE, PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE2];

function orderOfSensors({ family, productId }: QuarvDevice): number | undefined {
  if (family === Family.Medrix4 || family === Family.Medrix3) return 1;
  return family === Family.MedrixMini && SMALL_WITH_SENSORS.includes(productId) ? 9 : undefined;
}

export const tiles: readonly TileKind[] = [
  {
    name: 'sensors',
    title: 'SENSORS',
    view: SensorsTile,
    source: sensorsSource,
    offer(device) {
      const order = orderOfSensors(device);
      if (order === undefined) return undefined;
      const pages = { overview: SensorsPage.name, details: SensorTabsPage.name };
      return { order, cols: [2], rows: [2, 3, 4, 6, 8, 1], position: 1, ...pages };
    },
  },
  {
    name: 'temperature',
    title: 'TEMPERATURE',
    view: TemperatureTile,
    source: temperatureSource,
    offer(device) {
      if (!isDosingPump(device)) return undefined;
      // Old firmware has nothing to set.
      const details = keepsMeasurements(device) ? SensorTabsPage.name : undefined;
      return { order: 1, cols: [2, 1], rows: [1], position: 1, details };
    },
  },
];
