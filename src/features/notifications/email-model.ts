import type { Resource } from '@app/feature/bound-rows';

/** The account with which a controller sends its e-mails. What the device doesn't tell is null. */
export interface SmtpSettingsPara {
  /** A name or an address. */
  readonly host: string | null;
  readonly port: number | null;
  readonly senderName: string | null;
  readonly senderEMail: string | null;
  readonly requiresAuthentication: boolean | null;
  readonly authUser: string | null;
  readonly authPassword: string | null;
  /** The e-mails go through the maker's server, which encrypts them. */
  readonly encrypted: boolean | null;
}

/** One of the controller's places for e-mails. Without a recipient it is free. What the device doesn't tell is null. */
export interface EmailSettingsPara extends Resource {
  readonly recipient: string;
  readonly subject: string | null;
  readonly body: string | null;
  /** One of the `EMAILCONDISOURCE`. */
  readonly conditionSource: number | null;
  /** One of the `EMAILCONDITRIGGER`. */
  readonly conditionTrigger: number | null;
  /** Minutes: how often it is sent, or at which time of day. */
  readonly sendTimeDuration: number | null;
  readonly appendStatusReport: boolean | null;
}

/** The account and all places, which are edited together. */
export interface EMailPara extends Resource, SmtpSettingsPara {
  readonly emailSettings: readonly EmailSettingsPara[];
}

/** What an e-mail tells of. */
export const EMAILCONDISOURCE = { DONTSENDAUTO: 0, ALWAYS: 1, ALARM: 4, DIGITALIN1: 16 } as const;
export const DIGITAL_INPUTS = 16;

/** When it is sent: as that begins or is over, every so often, or at a time of day. */
export const EMAILCONDITRIGGER = { NEW: 0, GONE: 1, CYCLIC: 2, SPECIALTIME: 3 } as const;

export const EMPTY_EMAIL: EmailSettingsPara = {
  resourceIndex: 0,
  recipient: '',
  subject: '',
  body: '',
  conditionSource: EMAILCONDISOURCE.DONTSENDAUTO,
  conditionTrigger: EMAILCONDITRIGGER.NEW,
  sendTimeDuration: 720,
  appendStatusReport: false,
};

export const isFree = ({ recipient }: EmailSettingsPara): boolean => !recipient;
