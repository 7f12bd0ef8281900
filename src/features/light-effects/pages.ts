/*
 * Declares the pages of the light effects, each by a name and a function that imports its
 * component. Other code can refer to a page through these constants without loading it, and the
 * list of scenes can name its details page although this module points back to that list.
 */
import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

/**
 * Every page below is made by this one function, so all of them go with the same texts.
 */
const page = pagesWith(texts);

export const ThunderstormTabsPage = page('thunderstorm-tabs', () =>
  import('./thunderstorm/thunderstorm-tabs').then((m) => m.ThunderstormTabsPage),
);
/**
 * The constant has no "Page" at its end, but the class it loads does; the same goes for the other
 * modal.
 */
export const ThunderstormTimeModal = page('thunderstorm-time-modal', () =>
  import('./thunderstorm/thunderstorm-time-modal').then((m) => m.ThunderstormTimeModalPage),
);
export const LightscenesPage = page('lightscenes', () =>
  import('./light-scenes/lightscenes').then((m) => m.LightscenesPage),
);
export const LightscenePage = page('lightscene', () =>
  import('./light-scenes/lightscene').then((m) => m.LightscenePage),
);
export const SimulationPage = page('simulation', () => import('./simulation/simulation').then((m) => m.SimulationPage));
export const SeasonalLightingTabsPage = page('seasonal-lighting-tabs', () =>
  import('./seasonal-lighting/seasonal-lighting-tabs').then((m) => m.SeasonalLightingTabsPage),
);
export const SeasonalLightingTimeModal = page('seasonal-lighting-time-modal', () =>
  import('./seasonal-lighting/seasonal-lighting-time-modal').then((m) => m.SeasonalLightingTimeModalPage),
);
export const AcclimationPage = page('acclimation', () =>
  import('./acclimation/acclimation').then((m) => m.AcclimationPage),
);
export const TempDepLightRedPage = page('temp-dep-light-red', () =>
  import('./temp-dep-light-red/temp-dep-light-red').then((m) => m.TempDepLightRedPage),
);
