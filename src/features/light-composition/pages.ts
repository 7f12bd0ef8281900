/*
 * Registers the tabs page and two modals of this feature under their names, each with a function
 * that imports its code on demand, and ties them all to the same texts.
 */
import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const MultichannelSetupTabsPage = page('multichannel-setup-tabs', () =>
  import('./pages/multichannel-setup-tabs').then((m) => m.MultichannelSetupTabsPage),
);
export const MultichannelSetupTimeModal = page('multichannel-setup-time-modal', () =>
  import('./modals/multichannel-setup-time-modal').then((m) => m.MultichannelSetupTimeModal),
);
export const ConfigureIlluminationWizardModal = page('configure-illumination-wizard', () =>
  import('./wizard/configure-illumination-wizard').then((m) => m.ConfigureIlluminationWizardPage),
);
