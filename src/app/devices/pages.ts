import { page } from '@app/navigation/page';

/** The user's devices: the app's home while none is connected. */
export const DevicesPage = page('devices', () => import('./list/devices-page').then((m) => m.DevicesPage));
export const DeviceModelModal = page('device-model', () =>
  import('./edit/device-model-modal').then((m) => m.DeviceModelModalPage),
);
export const DevicesAddEditPage = page('devices-add-edit', () =>
  import('./edit/devices-add-edit-page').then((m) => m.DevicesAddEditPage),
);
