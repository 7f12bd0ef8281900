import type { TileKind } from '@app/feature/tile-kind';
import { isRezurede } from '@core/model/device-abilities';
import { Family, isDosingPump } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { LevelControlsSettingsPage, LevelControlsTabsPage } from '../pages';
import { texts } from '../texts';

/** Beside the Rezurede only these of the small controllers have level controls. */
const DADUROVAZ: unknown[] = [PRODUCT_IDS.PRODUCTID_MEDRIX_DADUROVAZ, PRODUCT_IDS.PRODUCTID_MEDRIX_DADUROVAZ2];

export const tiles: readonly TileKind[] = [
  {
    name: 'levelControls',
    title: 'DASHBOARD.TILES.LEVELCONTROLS',
    texts,
    load: () => import('./level-controls-tile').then((m) => m.levelControlsTile),
    offer(device) {
      if (!supports(device, 'level', 'controlMinFirmware')) return undefined;
      const isSmallWithout = !isRezurede(device) && !DADUROVAZ.includes(device.productId);
      if (device.family === Family.MedrixMini && isSmallWithout) return undefined;
      return {
        cols: [2, 1],
        rows: isDosingPump(device) || isRezurede(device) ? [2, 3, 4, 1] : [2, 3, 4, 6, 8, 1],
        overview: LevelControlsTabsPage.name,
        details: LevelControlsSettingsPage.name,
      };
    },
  },
];
