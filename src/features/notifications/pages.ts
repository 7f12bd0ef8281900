import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const EmailNotificationPage = page('email-notification', () =>
  import('./pages/email-notification').then((m) => m.EmailNotificationPage),
);
export const AddEditEmailNotificationModal = page('add-edit-email-notification-modal', () =>
  import('./modals/add-edit-email-notification-modal').then((m) => m.AddEditEmailNotificationModalPage),
);
export const NotificationsPage = page('notifications', () =>
  import('./pages/notifications').then((m) => m.NotificationsPage),
);
