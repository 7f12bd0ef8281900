/*
 * Ties each page name to a lazy import, so a page's code loads when it is first needed.
 */
import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const ModulesPage = page('page-modules', () => import('./pages/modules').then((m) => m.ModulesPage));
export const ModulesConfigModal = page('page-modules-config-modal', () =>
  import('./modals/modules-config-modal').then((m) => m.ModulesConfigModalPage),
);
