/*
 * Gives each maintenance screen a name and a loader, and binds the texts of this feature to them.
 * The dynamic imports put off loading a screen's code until its loader is called.
 */
import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const MaintenancesPage = page('maintenances', () =>
  import('./pages/maintenances').then((m) => m.MaintenancesPage),
);
export const MaintenancePage = page('maintenance', () => import('./pages/maintenance').then((m) => m.MaintenancePage));
export const MaintenanceAdvancedModal = page('maintenance-advanced', () =>
  import('./modals/maintenance-advanced-modal').then((m) => m.MaintenanceAdvancedModalPage),
);
export const LirraKQMaintenancePage = page('lirra-kq-maintenance', () =>
  import('./pages/lirra-kq-maintenance').then((m) => m.LirraKQMaintenancePage),
);
