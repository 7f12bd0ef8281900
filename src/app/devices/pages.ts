import { page, pagesWith } from '@app/navigation/page';
import { texts } from './setup/texts';

/** The user's devices: the app's home while none is connected. */
export const DevicesPage = page('devices', () => import('./list/devices-page').then((m) => m.DevicesPage));
export const DevicesAddEditPage = page('devices-add-edit', () =>
  import('./edit/devices-add-edit-page').then((m) => m.DevicesAddEditPage),
);
export const AddDeviceWizardModal = pagesWith(texts, false)('add-device-wizard', () =>
  import('./setup/add-device-wizard').then((m) => m.AddDeviceWizardPage),
);
