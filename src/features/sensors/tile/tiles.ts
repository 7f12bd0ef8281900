import type { TileKind } from '@app/feature/tile-kind';
import { keepsMeasurements } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { SensorsPage, SensorTabsPage } from '../pages';
import { texts } from '../texts';

/** Among the small controllers only these have sensors. */
const SMALL_WITH_SENSORS: unknown[] = [PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE, PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE2];

export const tiles: readonly TileKind[] = [
  {
    name: 'sensors',
    title: 'SENSORS.TITLE',
    texts,
    load: () => import('./sensors-tile').then((m) => m.sensorsTile),
    offer({ family, productId }) {
      if (family === Family.MedrixMini && !SMALL_WITH_SENSORS.includes(productId)) return undefined;
      return { cols: [2], rows: [2, 3, 4, 6, 8, 1], overview: SensorsPage.name, details: SensorTabsPage.name };
    },
  },
  {
    name: 'temperature',
    title: 'DASHBOARD.TILES.TEMPERATURE',
    texts,
    load: () => import('./temperature-tile').then((m) => m.temperatureTile),
    offer: (device) => ({
      cols: [2, 1],
      rows: [1],
      // Old firmware has nothing to set.
      details: keepsMeasurements(device) ? SensorTabsPage.name : undefined,
    }),
  },
];
