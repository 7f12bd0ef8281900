import type { TileKind } from '@app/feature/tile-kind';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { StreamGroupSettingsPage, StreamGroupsPage, StreamGroupTabsPage } from '../pages';
import { texts } from '../texts';

/** Among the small controllers only these drive pumps. */
const REZUREDE: unknown[] = [PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE, PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE2];

export const tiles: readonly TileKind[] = [
  {
    name: 'streamGroups',
    title: 'STREAM_GROUPS.TITLE',
    texts,
    load: () => import('./stream-groups-tile').then((m) => m.streamGroupsTile),
    offer(device) {
      if (device.family === Family.MedrixMini && !REZUREDE.includes(device.productId)) return undefined;
      const hasIntervals = supports(device, 'streamGroups', 'intervalsAndWavePatternAndIntensityMinFirmware');
      return {
        cols: [2],
        rows: [2, 3, 4, 6, 8, 1],
        overview: StreamGroupsPage.name,
        details: (hasIntervals ? StreamGroupTabsPage : StreamGroupSettingsPage).name,
      };
    },
  },
];
