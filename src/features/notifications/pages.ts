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
/** Chooses the events of a device that isn't connected. */
export const PushEventsModal = page('push-events-modal', () =>
  import('./modals/push-events-modal').then((m) => m.PushEventsModalPage),
);
/** Switches push messages on. */
export const PushNotificationsWizardModal = page('push-notifications-wizard', () =>
  import('./wizard/push-notifications-wizard').then((m) => m.PushNotificationsWizardPage),
);
