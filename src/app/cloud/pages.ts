import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts, false);

/** Signs in, and leads through all that is possible without an account. */
export const MyQuarvLoginModal = page('my-quarv-login-modal', () =>
  import('./account/my-quarv-login-modal').then((m) => m.MyQuarvLoginModalPage),
);
/** A device of the account, or one that somebody shares with the user. */
export const CloudDevicePage = page('devices-cloud', () =>
  import('./device/cloud-device-page').then((m) => m.CloudDevicePage),
);
export const AccountManagementPage = page('account-management', () =>
  import('./account/account-management-page').then((m) => m.AccountManagementPage),
);
export const ChangePasswordModal = page('change-password-modal', () =>
  import('./account/change-password-modal').then((m) => m.ChangePasswordModalPage),
);
/** Only on the cloud's own page: the app finds the devices around it. */
export const AddMyQuarvDeviceWizardModal = page('add-my-quarv-device-wizard', () =>
  import('./device/add-my-quarv-device-wizard').then((m) => m.AddMyQuarvDeviceWizardPage),
);
