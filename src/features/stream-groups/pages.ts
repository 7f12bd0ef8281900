/*
 * Gives the pages and modals of this feature a name and loads the code of each through a dynamic
 * import, so that others can refer to a page without pulling in its component.
 */
import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

/**
 * Has the same name as the component class it loads, so the import path decides which of the two
 * one gets.
 */
export const StreamGroupsPage = page('stream-groups', () =>
  import('./pages/stream-groups').then((m) => m.StreamGroupsPage),
);
export const StreamGroupTabsPage = page('stream-group-tabs', () =>
  import('./pages/stream-group-tabs').then((m) => m.StreamGroupTabsPage),
);
/** In place of the tabs where groups have no intervals. */
export const StreamGroupSettingsPage = page('stream-group-settings', () =>
  import('./pages/stream-group-settings').then((m) => m.StreamGroupSettingsPage),
);
export const StreamGroupIntervalModal = page('stream-group-interval-modal', () =>
  import('./modals/stream-group-interval-modal').then((m) => m.StreamGroupIntervalModal),
);
export const StreamGroupPumpSettingsModal = page('stream-group-pump-settings-modal', () =>
  import('./modals/stream-group-pump-settings-modal').then((m) => m.StreamGroupPumpSettingsModal),
);
