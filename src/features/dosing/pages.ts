import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const DosingPage = page('dosing', () => import('./pages/dosing').then((m) => m.DosingPage));
export const DosingTabsPage = page('dosing-tabs', () => import('./pages/dosing-tabs').then((m) => m.DosingTabsPage));
export const DosingTimeModal = page('dosing-time-modal', () =>
  import('./modals/dosing-time-modal').then((m) => m.DosingTimeModal),
);
