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
export const SmsModulePage = page('sms-module', () => import('./pages/sms-module').then((m) => m.SmsModulePage));
export const AddEditSmsNotificationModal = page('add-edit-sms-notification-modal', () =>
  import('./modals/add-edit-sms-notification-modal').then((m) => m.AddEditSmsNotificationModalPage),
);
