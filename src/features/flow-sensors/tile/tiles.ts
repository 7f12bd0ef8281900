/*
 * Offers the flow sensor tile, two columns wide and one or two rows high, and loads its view on
 * demand.
 */
import type { TileKind } from '@app/feature/tile-kind';
import { FlowSensorsPage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'flowSensors',
    title: 'DASHBOARD.TILES.FLOWSENSORS',
    texts,
    load: () => import('./flow-sensors-tile').then((m) => m.flowSensorsTile),
    offer: () => ({ cols: [2], rows: [2, 1], overview: FlowSensorsPage.name }),
  },
];
