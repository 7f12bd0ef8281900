import type { Tour, TourStep } from '@app/widgets/guided-tour';

type Step = readonly [text: string, at: string];

const IN_MODAL: readonly Step[] = [
  ['RECIPIENT_AND_SUBJECT', 'email-recipient'],
  ['MESSAGE', 'email-message'],
  ['CONDITION', 'email-condition'],
  ['SAVE_NEW_MAIL', 'done'],
];

const ACCOUNT: readonly Step[] = [
  ['SMTP_SETTINGS', 'smtp'],
  ['SERVER_SETTINGS', 'smtp-server'],
  ['SENDER_SETTINGS', 'smtp-sender'],
  ['AUTHENTICATION', 'smtp-login'],
  ['ENCRYPTION', 'smtp-encryption'],
];

/** Leads from a new e-mail to the account that sends it. */
export function emailTour(openExample: () => Promise<unknown>): Tour {
  const steps = (title: string, list: readonly Step[], more?: Partial<TourStep>): TourStep[] =>
    list.map(([text, at]) => ({
      title: `EMAIL_NOTIFICATION.TOUR.${title}`,
      text: `EMAIL_NOTIFICATION.TOUR.${text}`,
      at,
      ...more,
    }));
  return {
    title: 'EMAIL_NOTIFICATION.TITLE',
    steps: [
      { text: 'EMAIL_NOTIFICATION.TOUR.INTRO' },
      ...steps('ADD_MAIL_TITLE', [['ADD_MAIL', 'notification-add']]),
      ...steps('ADD_MAIL_TITLE', IN_MODAL, { modal: openExample }),
      ...steps('ADD_MAIL_TITLE', [['LIST_MAILS', 'email-list']]),
      ...steps('SMTP_SETTINGS_TITLE', ACCOUNT),
      { text: 'EMAIL_NOTIFICATION.TOUR.SAVE', at: 'save' },
    ],
  };
}
