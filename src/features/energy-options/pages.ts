import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const EnergyOptionsPage = page('energy-options', () =>
  import('./pages/energy-options').then((m) => m.EnergyOptionsPage),
);
export const PowerBalancingModal = page('power-balancing-modal', () =>
  import('./modals/power-balancing-modal').then((m) => m.PowerBalancingModalPage),
);
