import { page } from '@app/navigation/page';

const load = () => import('./showcase').then((m) => m.Showcase);

export const ShowcasePage = page('showcase', load);
/** The same page, for the tests to open at its other tabs. */
export const ShowcaseWidgetsPage = page('showcase-widgets', load);
export const ShowcaseChartsPage = page('showcase-charts', load);
export const StayingModal = page('showcase-staying-modal', () =>
  import('./staying-modal').then((m) => m.StayingModalPage),
);
