import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);
const load = () => import('./pages/feeding-tabs').then((m) => m.FeedingTabsPage);

export const FeedingTabsPage = page('feeding-tabs', load);
/** So it is called where the controller knows no feeders. */
export const FeedpausePage = page('feedpause', load);
export const FeederNumberingModal = page('feeder-numbering-modal', () =>
  import('./modals/feeder-numbering-modal').then((m) => m.FeederNumberingModalPage),
);
export const ReminderPage = page('reminder', () => import('./pages/reminder').then((m) => m.ReminderPage));
export const AddEditReminderModal = page('add-edit-reminder-modal', () =>
  import('./modals/add-edit-reminder-modal').then((m) => m.AddEditReminderModalPage),
);
