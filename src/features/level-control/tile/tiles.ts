import type { TileKind } from '@app/feature/tile-kind';
import { Family, isDosingPump } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { LevelControlsSettingsPage, LevelControlsTabsPage } from '../pages';
import { texts } from '../texts';

/** Among the small controllers only these have level controls. */
const REZUREDE: unknown[] = [PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE, PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE2];
const DADUROVAZ: unknown[] = [PRODUCT_IDS.PRODUCTID_MEDRIX_DADUROVAZ, PRODUCT_IDS.PRODUCTID_MEDRIX_DADUROVAZ2];

export const tiles: readonly TileKind[] = [
  {
    name: 'levelControls',
    title: 'DASHBOARD.TILES.LEVELCONTROLS',
    texts,
    load: () => import('./level-controls-tile').then((m) => m.levelControlsTile),
    offer(device) {
      if (!supports(device, 'level', 'controlMinFirmware')) return undefined;
      if (device.family === Family.MedrixMini && ![...REZUREDE, ...DADUROVAZ].includes(device.productId))
        return undefined;
      return {
        cols: [2, 1],
        rows: isDosingPump(device) || REZUREDE.includes(device.productId) ? [2, 3, 4, 1] : [2, 3, 4, 6, 8, 1],
        overview: LevelControlsTabsPage.name,
        details: LevelControlsSettingsPage.name,
      };
    },
  },
];
