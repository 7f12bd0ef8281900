import type { Resource } from '@app/feature/bound-rows';

/** A module on the bus that sends text messages: how it is set up, and how it is. What it doesn't tell is null. */
export interface SMSModulePara extends Resource {
  /** It takes the time from the controller. */
  readonly UseMedrixTime: boolean | null;
  readonly TransmissionEnabled: boolean | null;
  /** Four digits, or empty. */
  readonly SIMPIN: string | null;
  readonly MaxSMSPerDay: number | null;
  readonly ServiceCenterNumber: string | null;
  /** The module's clock: only the time of day counts. */
  readonly Time: string | null;
  /** How many messages it has sent. */
  readonly SMSCounter: number | null;
  readonly ModuleState: number | null;
  readonly Powercut: boolean | null;
  /** Percent. */
  readonly Battery: number | null;
  /** Those that are on, counted from 0. */
  readonly DigitalInputs: readonly number[] | null;
}

/** One of the module's places for messages. Without a recipient it is free. What the module doesn't tell is null. */
export interface SMSModuleMessagePara extends Resource {
  readonly RecipientPhoneNumber: string;
  readonly Message: string | null;
  /** Whoever calls the module has to know it. */
  readonly Password: string | null;
  /** One of the `CONDISOURCE`. */
  readonly ConditionSource: number | null;
  /** One of the `CONDITRIGGER`. */
  readonly ConditionTrigger: number | null;
  /** Minutes: how often it is sent, or at which time of day. */
  readonly SendTimeDuration: number | null;
  readonly AppendStatusReport: boolean | null;
  readonly ResponseTimeout: number | null;
}

export const SMS_MODULE_DEFS = {
  SMSCOUNT: 30,
  /** Of the module itself, and of others. */
  DIGITALIN_COUNT: 4,
  EXTDIGITALIN_COUNT: 16,
  /** Of the service centre and of a recipient, and the length of a message. */
  TEXT_SIZE: 20,
  PASSWORD_SIZE: 4,
} as const;

/** What a message tells of. Of the digital inputs the first one is named; the others follow. */
export const CONDISOURCE = {
  DONTSENDAUTO: 0,
  ALWAYS: 1,
  CALL: 2,
  NOMEDRIXREPLY: 3,
  ALARM: 4,
  DIGITALIN1: 5,
  POWERCUT: 9,
  EXTDIGITALIN1: 10,
} as const;

const STATES = [
  'GSMCONFIG',
  'CHECKSIMPIN',
  'READY',
  'WAITFORPIN',
  'NOSIMCARD',
  'HWERROR',
  'WAITFORPUK',
  'CHECKSMSCNUMBER',
  'WAITFORSMSCNUMBER',
] as const;

/** The name of its text; nothing for a state that the app doesn't know. */
export const getModuleStateText = (state: number | null): string | undefined => STATES[state ?? -1];

export const EMPTY_SMS: SMSModuleMessagePara = {
  resourceIndex: 0,
  RecipientPhoneNumber: '',
  Message: '',
  Password: '',
  ConditionSource: CONDISOURCE.DONTSENDAUTO,
  ConditionTrigger: 0,
  SendTimeDuration: 720,
  AppendStatusReport: false,
  ResponseTimeout: 5,
};

export const isFree = ({ RecipientPhoneNumber }: SMSModuleMessagePara): boolean => !RecipientPhoneNumber;
