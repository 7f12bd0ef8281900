/*
 * Lists the feeding tiles with what is needed to offer them: title, texts, a loader for the view,
 * and size and overview page by device.
 */
import type { TileKind } from '@app/feature/tile-kind';
import { knowsFeeders } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { FeedingTabsPage, FeedpausePage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'feedPauses',
    title: 'FEEDING.FEEDPAUSE.TITLE',
    texts,
    // The dynamic import fetches the view only when `load` is called; a static import would bring
    // it in with this list.
    load: () => import('./feedpauses-tile').then((m) => m.feedPausesTile),
    offer: (device) => ({
      cols: [2, 1],
      rows: [1, 2],
      overview: (knowsFeeders(device) ? FeedingTabsPage : FeedpausePage).name,
    }),
  },
  {
    name: 'feeders',
    title: 'DASHBOARD.TILES.FEEDER',
    texts,
    load: () => import('./feeders-tile').then((m) => m.feedersTile),
    // Gives nothing for a device that doesn't know feeders, whereas the pauses have an offer for
    // each device.
    offer: (device) =>
      knowsFeeders(device)
        ? { cols: [2, 1], rows: device.family === Family.MedrixMini ? [1, 2] : [2, 1], overview: FeedingTabsPage.name }
        : undefined,
  },
];
