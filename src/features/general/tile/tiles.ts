import type { TileKind } from '@app/feature/tile-kind';
import { Family } from '@core/model/family';
import { hasWifiFirmware } from '../general-codes';

const INFO_ORDER: Record<Family, number> = {
  [Family.Medrix4]: 6,
  [Family.Medrix3]: 6,
  [Family.MedrixMini]: 4,
  [Family.Roder2]: 3,
  [Family.Zuzud3]: 3,
  [Family.KQ7]: 6,
  [Family.KQ8]: 6,
};

const size = { cols: [2, 1], rows: [1] };

// Both show the same record.
const source = () => import('./general-source').then((m) => m.generalSource);

export const tiles: readonly TileKind[] = [
  {
    name: 'datetime',
    title: 'DATETIME',
    offer: () => ({ ...size, order: 0, position: 0, overview: 'general' }),
    load: async () => ({ view: (await import('./datetime-tile')).DatetimeTile, source: await source() }),
  },
  {
    name: 'info',
    title: 'INFO',
    offer: (device) => ({
      ...size,
      order: INFO_ORDER[device.family],
      paras: { showWiFiFirmware: hasWifiFirmware(device) },
    }),
    load: async () => ({ view: (await import('./info-tile')).InfoTile, source: await source() }),
  },
];
