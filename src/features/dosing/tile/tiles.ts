import type { TileKind } from '@app/feature/tile-kind';
import { DosingPage, DosingTabsPage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'dosingPumps',
    title: 'DOSAGE.TITLE',
    texts,
    load: () => import('./dosing-pumps-tile').then((m) => m.dosingPumpsTile),
    offer: () => ({ cols: [2], rows: [2, 3, 4, 6, 8, 1], overview: DosingPage.name, details: DosingTabsPage.name }),
  },
];
