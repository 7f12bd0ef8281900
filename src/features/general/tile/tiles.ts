import type { TileKind } from '@app/feature/tile-kind';
import { hasWifiFirmware } from '@core/model/device-abilities';

const size = { cols: [2, 1], rows: [1] };

export const tiles: readonly TileKind[] = [
  {
    name: 'datetime',
    title: 'DASHBOARD.TILES.DATETIME',
    load: () => import('./datetime-tile').then((m) => m.datetimeTile),
    offer: () => ({ ...size, overview: 'general' }),
  },
  {
    name: 'info',
    title: 'DASHBOARD.TILES.INFO',
    load: () => import('./info-tile').then((m) => m.infoTile),
    offer: (device) => ({ ...size, paras: { showWiFiFirmware: hasWifiFirmware(device) } }),
  },
];
