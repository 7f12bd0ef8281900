import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const LevelControlsTabsPage = page('level-controls-tabs', () =>
  import('./pages/level-controls-tabs').then((m) => m.LevelControlsTabsPage),
);
export const LevelControlsSettingsPage = page('levelControlsSettings', () =>
  import('./pages/level-controls-settings').then((m) => m.LevelControlsSettingsPage),
);
