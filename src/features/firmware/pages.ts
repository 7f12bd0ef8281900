import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const MXBFirmwareUpdateWizardModal = page('page-mxb-firmware-update-wizard', () =>
  import('./mxb/mxb-firmware-update-wizard').then((m) => m.MXBFirmwareUpdateWizardPage),
);
