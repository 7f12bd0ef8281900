import type { TileKind } from '@app/feature/tile-kind';
import { isLuminaire } from '@core/model/family';
import { IlluminationPage, IlluminationTabsPage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'illumination',
    title: 'ILLUMINATION.TITLE',
    texts,
    load: () => import('./illumination-tile').then((m) => m.illuminationTile),
    offer: (device) => ({
      cols: [2],
      rows: isLuminaire(device) ? [4, 1, 2, 3, 6, 8] : [2, 3, 4, 6, 8, 1],
      overview: IlluminationPage.name,
      details: IlluminationTabsPage.name,
      translateDescription: isLuminaire(device),
    }),
  },
];
