import type { TileKind } from '@app/feature/tile-kind';
import { hasKhWarden } from '../analysers-on-bus';
import { KhWardenTabsPage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'khWarden',
    title: 'KHWARDEN',
    texts,
    load: () => import('../kh/kh-warden-tile').then((m) => m.khWardenTile),
    offer: (device) =>
      hasKhWarden(device)
        ? { cols: [2], rows: [1], overview: KhWardenTabsPage.name, details: KhWardenTabsPage.name }
        : undefined,
  },
];
