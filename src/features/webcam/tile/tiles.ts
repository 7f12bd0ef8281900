import type { TileKind } from '@app/feature/tile-kind';
import { WebcamPage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'webcam',
    title: 'DASHBOARD.TILES.WEBCAM',
    texts,
    load: () => import('./webcam-tile').then((m) => m.webcamTile),
    offer: () => ({ cols: [2, 1, 4], rows: [2, 3, 4, 6, 8, 1], overview: WebcamPage.name }),
  },
];
