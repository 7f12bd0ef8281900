import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);
/** They speak with a Wi-Fi module, and need its device not to be connected. */
const pageWithoutDevice = pagesWith(texts, false);

export const MXBFirmwareUpdateWizardModal = page('page-mxb-firmware-update-wizard', () =>
  import('./mxb/mxb-firmware-update-wizard').then((m) => m.MXBFirmwareUpdateWizardPage),
);
export const QuarvDeviceFirmwareUpdateModal = pageWithoutDevice('quarv-device-firmware-update', () =>
  import('./wizard/firmware-wizard-pages').then((m) => m.QuarvDeviceFirmwareUpdatePage),
);
export const NetworkModuleUpdateInAppModal = pageWithoutDevice('network-module-update-in-app', () =>
  import('./wizard/firmware-wizard-pages').then((m) => m.NetworkModuleUpdateInAppPage),
);
export const FirmwareUpdateModal = page('firmware-update-modal', () =>
  import('./modals/firmware-update-modal').then((m) => m.FirmwareUpdateModalPage),
);
export const UpdateRequiredModal = page('update-required-modal', () =>
  import('./modals/update-required-modal').then((m) => m.UpdateRequiredModalPage),
);
export const FileUploadModal = page('file-upload-modal', () =>
  import('./modals/file-upload-modal').then((m) => m.FileUploadModalPage),
);
