/*
 * Ties three page names to loaders with dynamic imports, so that the page modules can import these
 * constants without a circular static import.
 */
import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const MedrixValbusPage = page('page-medrix-valbus', () =>
  import('./pages/medrix-valbus').then((m) => m.MedrixValbusPage),
);
export const MedrixValbusAssignModal = page('page-medrix-valbus-assign-modal', () =>
  import('./modals/medrix-valbus-assign-modal').then((m) => m.MedrixValbusAssignModalPage),
);
export const MXBConfigModal = page('page-mxb-config-modal', () =>
  import('./modals/mxb-config-modal').then((m) => m.MXBConfigModalPage),
);
