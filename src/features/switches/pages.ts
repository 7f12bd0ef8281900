import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const SwitchesPage = page('switches', () => import('./pages/switches').then((m) => m.SwitchesPage));
export const SwitchChannelsPage = page('switch-details', () =>
  import('./pages/switch-details').then((m) => m.SwitchChannelsPage),
);
export const ProgramDigitalPowerbarWizardModal = page('program-digital-powerbar-wizard', () =>
  import('./power-bar/program-digital-powerbar-wizard').then((m) => m.ProgramDigitalPowerbarWizardPage),
);
