import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);
const load = () => import('./pages/lirra-lightbar-tabs').then((m) => m.LirraLightbarTabsPage);

export const LirraLightbarTabsPage = page('lirra-lightbar-tabs', load);
/** So it is called for controllers without a bus. */
export const LirraLightbarMedrixPage = page('lirra-lightbar-medrix', load);
