import { page } from '@app/navigation/page';

export const StartPage = page('start', () => import('./first-page').then((m) => m.FirstPage));
