import type { TileKind } from '@app/feature/tile-kind';
import { Family } from '@core/model/family';
import { SwitchChannelsPage, SwitchesPage } from '../pages';
import { switchProvider } from '../switch.provider';
import { switchesSource } from './switches-source';
import { SwitchesTile } from './switches-tile';

export const tiles: readonly TileKind[] = [
  {
    name: 'switches',
    title: 'SWITCHES',
    view: SwitchesTile,
    source: switchesSource,
    offer(device) {
      const provider = switchProvider(device);
      if (!provider) return undefined;
      const order = device.family === Family.MedrixMini ? 6 : 9;
      return {
        order,
        cols: [2],
        rows: [2, 3, 4, 6, 8, 1],
        overview: SwitchesPage.name,
        details: SwitchChannelsPage.name,
        manualMode: provider.manualMode,
      };
    },
  },
];
