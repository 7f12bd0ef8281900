import { page } from '@app/navigation/page';

export const StartPage = page('start', () => import('./first-page').then((m) => m.FirstPage));
export const AlertsModal = page('alerts-modal', () => import('./alerts/alerts-modal').then((m) => m.AlertsModalPage));
