import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const IlluminationPage = page('illumination', () =>
  import('./pages/illumination').then((m) => m.IlluminationPage),
);
export const IlluminationTabsPage = page('illumination-tabs', () =>
  import('./pages/illumination-tabs').then((m) => m.IlluminationTabsPage),
);
export const VariableIlluminationPage = page('variable-illumination', () =>
  import('./pages/variable-illumination').then((m) => m.VariableIlluminationPage),
);
export const VariableIlluminationDetailsPage = page('variable-illumination-details', () =>
  import('./pages/variable-illumination-details').then((m) => m.VariableIlluminationDetailsPage),
);
/** For the service: the help page opens it for luminaires. */
export const DebugPwmPage = page('debug-pwm', () => import('./pages/debug-pwm').then((m) => m.DebugPwmPage));
export const IlluminationTimeModal = page('illumination-time-modal', () =>
  import('./modals/illumination-time-modal').then((m) => m.IlluminationTimeModal),
);
export const LightsourceSpectrumModal = page('lightsource-spectrum-modal', () =>
  import('./modals/lightsource-spectrum-modal').then((m) => m.LightsourceSpectrumModal),
);
export const IlluminationShiftModal = page('illumination-shift-modal', () =>
  import('./modals/illumination-shift-modal').then((m) => m.IlluminationShiftModal),
);
