/*
 * Lists the one tile of this feature, whose code is fetched only when load is called.
 */
import type { TileKind } from '@app/feature/tile-kind';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'charts',
    title: 'GRAPH.TITLE',
    texts,
    load: () => import('./charts-tile').then((m) => m.chartsTile),
    offer: () => ({ cols: [2, 4], rows: [3, 2, 4, 6, 8] }),
  },
];
