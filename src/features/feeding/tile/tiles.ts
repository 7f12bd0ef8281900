import type { TileKind } from '@app/feature/tile-kind';
import { supports } from '@core/model/limits/supports';
import { FeedingTabsPage, FeedpausePage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'feedPauses',
    title: 'FEED_PAUSE',
    texts,
    load: () => import('./feedpauses-tile').then((m) => m.feedPausesTile),
    offer: (device) => ({
      cols: [2, 1],
      rows: [1, 2],
      overview: (supports(device, 'feeder', 'feederMinFirmware') ? FeedingTabsPage : FeedpausePage).name,
    }),
  },
];
