import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const OneToTenVInterfacesPage = page('1to10v-interfaces', () =>
  import('./pages/one-to-ten-v-interfaces').then((m) => m.OneToTenVInterfacesPage),
);
export const OneToTenVInterfaceDetailsPage = page('1to10v-interface-details', () =>
  import('./pages/one-to-ten-v-interface-details').then((m) => m.OneToTenVInterfaceDetailsPage),
);
export const ProgramOneToTenVInterfaceDeviceWizardModal = page('program-one-to-ten-v-interface-device-wizard', () =>
  import('./programming/program-device-wizard').then((m) => m.ProgramOneToTenVInterfaceDeviceWizardPage),
);
