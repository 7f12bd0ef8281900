import type { TileKind } from '@app/feature/tile-kind';
import { SwitchChannelsPage, SwitchesPage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'switches',
    title: 'SWITCHES.TITLE',
    texts,
    load: () => import('./switches-tile').then((m) => m.switchesTile),
    offer: () => ({
      cols: [2],
      rows: [2, 3, 4, 6, 8, 1],
      overview: SwitchesPage.name,
      details: SwitchChannelsPage.name,
    }),
  },
];
