import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const NetworkPage = page('network', () => import('./pages/network').then((m) => m.NetworkPage));
export const InterfaceConfigurationModal = page('interface-configuration-modal', () =>
  import('./modals/interface-configuration-modal').then((m) => m.InterfaceConfigurationModalPage),
);
