import type { TileKind } from '@app/feature/tile-kind';
import { Family } from '@core/model/family';
import { SwitchChannelsPage, SwitchesPage } from '../pages';
import { switchProvider } from '../switch.provider';

export const tiles: readonly TileKind[] = [
  {
    name: 'switches',
    title: 'SWITCHES',
    offer(device) {
      if (!switchProvider(device)) return undefined;
      const order = device.family === Family.MedrixMini ? 6 : 9;
      return {
        order,
        cols: [2],
        rows: [2, 3, 4, 6, 8, 1],
        overview: SwitchesPage.name,
        details: SwitchChannelsPage.name,
      };
    },
    load: async () => ({
      view: (await import('./switches-tile')).SwitchesTile,
      source: (await import('./switches-source')).switchesSource,
      manualMode: (device) => switchProvider(device)!.manualMode,
    }),
  },
];
