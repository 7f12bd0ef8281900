/*
 * Decides which devices are offered the tile for maintenances and in what sizes, and loads its
 * view on demand.
 */
import type { TileKind } from '@app/feature/tile-kind';
import { isLuminaire } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { MaintenancesPage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'maintenances',
    title: 'MAINTENANCE.TITLE',
    texts,
    load: () => import('./maintenances-tile').then((m) => m.maintenancesTile),
    offer(device) {
      const overview = MaintenancesPage.name;
      if (!isLuminaire(device)) return { cols: [2, 1], rows: [1, 2], overview };
      // Luminaires need a minimum firmware, without which they get no tile; other devices need
      // none.
      return supports(device, 'maintenance', 'timeoutMinFirmware') ? { cols: [2], rows: [1], overview } : undefined;
    },
  },
];
