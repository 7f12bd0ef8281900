import type { TileKind } from '@app/feature/tile-kind';
import { isRezurede, keepsMeasurements } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { SensorsPage, SensorTabsPage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'sensors',
    title: 'SENSORS.TITLE',
    texts,
    load: () => import('./sensors-tile').then((m) => m.sensorsTile),
    offer(device) {
      if (device.family === Family.MedrixMini && !isRezurede(device)) return undefined;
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
