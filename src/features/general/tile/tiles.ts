import type { TileKind } from '@app/feature/tile-kind';
import { Family } from '@core/model/family';
import { hasWifiFirmware } from '../general-codes';
import { DatetimeTile } from './datetime-tile';
import { generalSource } from './general-source';
import { InfoTile } from './info-tile';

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

export const tiles: readonly TileKind[] = [
  {
    name: 'datetime',
    title: 'DATETIME',
    view: DatetimeTile,
    source: generalSource,
    offer: () => ({ ...size, order: 0, position: 0, overview: 'general' }),
  },
  {
    name: 'info',
    title: 'INFO',
    view: InfoTile,
    source: generalSource,
    offer: (device) => ({
      ...size,
      order: INFO_ORDER[device.family],
      paras: { showWiFiFirmware: hasWifiFirmware(device) },
    }),
  },
];
