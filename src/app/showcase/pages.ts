import { page } from '@app/navigation/page';

export const ShowcasePage = page('showcase', () => import('./showcase').then((m) => m.Showcase));
