import { texts } from '@app/cloud/texts';
import { pagesWith } from '@app/navigation/page';

const page = pagesWith(texts, false);

export const AppSettingsPage = page('app-settings', () => import('./app-settings-page').then((m) => m.AppSettingsPage));
