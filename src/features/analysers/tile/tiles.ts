import type { TileKind } from '@app/feature/tile-kind';
import { hasIonWarden, hasKhWarden } from '../analysers-on-bus';
import { IonWardenTabsPage, KhWardenTabsPage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'khWarden',
    title: 'WARDEN.KH_WARDEN.TITLE',
    texts,
    load: () => import('../kh/kh-warden-tile').then((m) => m.khWardenTile),
    offer: (device) =>
      hasKhWarden(device)
        ? { cols: [2], rows: [1], overview: KhWardenTabsPage.name, details: KhWardenTabsPage.name }
        : undefined,
  },
  {
    name: 'ionWarden',
    title: 'WARDEN.ION_WARDEN.TITLE',
    texts,
    load: () => import('../ion/ion-warden-tile').then((m) => m.ionWardenTile),
    offer: (device) =>
      hasIonWarden(device)
        ? { cols: [2, 4], rows: [3, 1], overview: IonWardenTabsPage.name, details: IonWardenTabsPage.name }
        : undefined,
  },
];
