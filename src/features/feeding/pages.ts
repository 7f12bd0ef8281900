import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);
const load = () => import('./pages/feedpause').then((m) => m.FeedpausePage);

export const FeedpausePage = page('feedpause', load);
/** So it is called where the controller knows feeders too. */
export const FeedingTabsPage = page('feeding-tabs', load);
