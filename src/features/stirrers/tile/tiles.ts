/*
 * Offers the stirrers tile for devices whose stirrers can be switched by hand; for others offer()
 * gives undefined.
 */
import type { TileKind } from '@app/feature/tile-kind';
import { StirrerDetailsPage, StirrersPage } from '../pages';
import { areSwitchable } from '../switchable';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'stirrers',
    title: 'STIRRERS.TITLE',
    texts,
    // The dynamic import keeps the tile's component out of the first load.
    load: () => import('./stirrers-tile').then((m) => m.stirrersTile),
    offer: (device) =>
      areSwitchable(device)
        ? {
            cols: [2],
            rows: [2, 3, 4, 6, 8, 1],
            overview: StirrersPage.name,
            details: StirrerDetailsPage.name,
          }
        : undefined,
  },
];
