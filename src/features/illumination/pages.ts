import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const IlluminationPage = page('illumination', () =>
  import('./pages/illumination').then((m) => m.IlluminationPage),
);
export const IlluminationTabsPage = page('illumination-tabs', () =>
  import('./pages/illumination-tabs').then((m) => m.IlluminationTabsPage),
);
export const IlluminationTimeModal = page('illumination-time-modal', () =>
  import('./modals/illumination-time-modal').then((m) => m.IlluminationTimeModal),
);
export const IlluminationShiftModal = page('illumination-shift-modal', () =>
  import('./modals/illumination-shift-modal').then((m) => m.IlluminationShiftModal),
);
