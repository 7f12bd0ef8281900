import { page } from '@app/navigation/page';

export const AppSettingsPage = page('app-settings', () => import('./app-settings-page').then((m) => m.AppSettingsPage));
