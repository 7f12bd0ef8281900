import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const DashboardPage = page('dashboard', () => import('./dashboard-page').then((m) => m.DashboardPage));
export const SetTileSizeModal = page('set-tile-size-modal', () =>
  import('./set-tile-size-modal').then((m) => m.SetTileSizeModalPage),
);
