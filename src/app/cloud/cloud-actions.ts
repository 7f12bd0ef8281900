import type { ApiQuarvDevice, SharedDevicePermission } from '@core/model/cloud-device';
import type { ApiLightsource } from '@core/model/light-spectrum';
import type { Readings } from '@core/model/logbook-readings';
import type { LogbookMeasurementValue, LogbookSourceDetails } from '@core/model/logbook-records';
import { WORD_NAMES, type WordName } from './push/message-words';

// The names of records and fields are those that the cloud reads and writes.

/** What the cloud knows of a user. Further fields go back as they came. */
export interface User {
  readonly UserName: string;
  /** The passphrase as typed, of a new account only. */
  readonly PasswordHash?: string;
  readonly Email?: string;
  readonly FirstName?: string;
  readonly LastName?: string;
  readonly City?: string;
  readonly Country?: string;
}

/** Both as typed. */
export interface PassphrasePair {
  readonly passphraseCurrent?: string;
  readonly passphraseNew: string;
}

/** Somebody with whom a device is shared. */
export interface SharedUser {
  readonly userName: string;
  readonly permissions?: SharedDevicePermission;
}

/** The copy of the app's settings. */
export interface ApiStorageAppSettings {
  readonly version: number;
  /** Seconds since 1970. */
  readonly timestampLastSync: number;
  /** As JSON. */
  readonly appSettings: string;
}

/** The copy of the device list. */
export interface ApiStorageManagedDevices {
  readonly version?: number;
  readonly timestampLastSync?: number;
  /** Enciphered. */
  readonly blob?: string;
}

/** A phone that gets push messages. */
export interface Installation {
  readonly InstallationId: 'guid';
  /** The address that the phone's own service for messages has given it. */
  readonly PushChannel: string;
  readonly Tags: readonly string[] | null;
  readonly Platform: PushPlatform;
}

/** The services for messages: that of iPhones, and that of Android. */
export enum PushPlatform {
  Apns = 2,
  FcmV1 = 9,
}

/** What actions come with. The client itself adds `type`, the name of the action, and the account's name. */
interface Parameters {
  type: string;
  authAccountName: string;
  /** Of the actions of the older interface. */
  context: string;
  applicationUser: User;
  passphrasePair: PassphrasePair;
  /** The code that was sent by e-mail. */
  code: string;
  /** The language of the e-mail with the code. */
  i18n: string | null;
  myQuarvID: number;
  sharedUser: SharedUser;
  apiQuarvDevice: ApiQuarvDevice;
  securityKey: number;
  apiStorageAppSettings: ApiStorageAppSettings;
  apiStorageManagedDevices: ApiStorageManagedDevices;
  measurementValues: readonly LogbookMeasurementValue[];
  timestamp_From: number;
  timestamp_To: number;
  sourceIDs: readonly number[];
  lastModified: number;
  missingPeriods: readonly { readonly From: number; readonly To: number }[];
  sourcedetails: readonly LogbookSourceDetails[];
  includeLogbookCategories: boolean;
  includeSensorCategories: boolean;
  installation: Installation;
  /** Those of which the phone gets messages. */
  quarvdevices: readonly ApiQuarvDevice[];
  [word: WordName]: string;
}

/** What each action sends, in the order that the cloud is used to. */
export const ACTIONS = {
  register: ['applicationUser', 'type'],
  registerCodeSend: ['applicationUser', 'type', 'i18n'],
  registerCodeVerify: ['applicationUser', 'code', 'type'],
  passphraseChangeCodeSend: ['applicationUser', 'type', 'i18n'],
  passphraseChangeCodeVerify: ['applicationUser', 'passphrasePair', 'code', 'type'],
  passphraseChange: ['applicationUser', 'passphrasePair', 'type'],
  delete: ['applicationUser', 'type'],
  setApplicationUser: ['applicationUser', 'type'],
  getApplicationUser: ['applicationUser', 'type'],
  getAuthentication: ['type'],

  getQuarvDevices: ['authAccountName', 'type'],
  getQuarvDevicesShared: ['authAccountName', 'type'],
  quarvDevicesShared_loadUsers: ['authAccountName', 'myQuarvID', 'type'],
  quarvDevicesShared_addUser: ['authAccountName', 'myQuarvID', 'sharedUser', 'type'],
  quarvDevicesShared_removeUser: ['authAccountName', 'myQuarvID', 'sharedUser', 'type'],
  setQuarvDeviceSecurityKey: ['authAccountName', 'type', 'apiQuarvDevice'],
  getQuarvDeviceSecurityKey: ['authAccountName', 'type', 'securityKey', 'apiQuarvDevice'],
  removeQuarvDevice: ['authAccountName', 'type', 'apiQuarvDevice'],
  setDetailsQuarvDevice: ['authAccountName', 'type', 'apiQuarvDevice'],

  getStorageAppSettings: ['authAccountName', 'type'],
  setStorageAppSettings: ['authAccountName', 'type', 'apiStorageAppSettings'],
  getStorageManagedDevices: ['authAccountName', 'type', 'apiStorageManagedDevices'],
  setStorageManagedDevices: ['authAccountName', 'type', 'apiStorageManagedDevices'],

  setMeasurementValues: ['myQuarvID', 'type', 'measurementValues'],
  getMeasurementValuesLogbook: [
    'myQuarvID',
    'timestamp_From',
    'timestamp_To',
    'sourceIDs',
    'lastModified',
    'missingPeriods',
    'type',
  ],
  setSourcedetails: ['myQuarvID', 'type', 'sourcedetails'],
  removeSourcedetails: ['myQuarvID', 'type', 'sourcedetails'],
  getSourcedetails: ['myQuarvID', 'type', 'includeLogbookCategories', 'includeSensorCategories'],

  'ApiActionNotifications.setInstallation': ['authAccountName', 'type', 'installation', 'quarvdevices', ...WORD_NAMES],
  'ApiActionNotifications.removeInstallation': ['authAccountName', 'installation', 'type'],

  getLightsources: ['context', 'type'],
} as const satisfies Record<string, readonly (keyof Parameters)[]>;

export type Action = keyof typeof ACTIONS;

export type ParametersOf<A extends Action> = Omit<
  Pick<Parameters, (typeof ACTIONS)[A][number]>,
  'type' | 'authAccountName' | 'context'
>;

/** What comes back, where somebody reads it. */
interface Answers {
  getApplicationUser: User;
  getQuarvDevices: ApiQuarvDevice[];
  getQuarvDevicesShared: ApiQuarvDevice[];
  quarvDevicesShared_loadUsers: SharedUser[];
  setQuarvDeviceSecurityKey: ApiQuarvDevice;
  getStorageAppSettings: ApiStorageAppSettings | null;
  getStorageManagedDevices: ApiStorageManagedDevices | null;
  getMeasurementValuesLogbook: Readings;
  getSourcedetails: LogbookSourceDetails[];
  setSourcedetails: LogbookSourceDetails[];
  getLightsources: { readonly apiLightsources?: readonly ApiLightsource[] };
}

export type AnswerTo<A extends Action> = A extends keyof Answers ? Answers[A] : unknown;

/** They come before there is a login, or in place of one. */
export const WITHOUT_LOGIN: readonly Action[] = [
  'register',
  'registerCodeSend',
  'registerCodeVerify',
  'passphraseChangeCodeSend',
  'passphraseChangeCodeVerify',
  'getLightsources',
];

/** They are sent as plain JSON, and only a refusal says something. */
export const PLAIN: readonly Action[] = [
  'ApiActionNotifications.setInstallation',
  'ApiActionNotifications.removeInstallation',
];

/** Where the usual limit is too long, in milliseconds. */
export const LIMITS: Partial<Record<Action, number>> = {
  getAuthentication: 25_000,
  getQuarvDevices: 25_000,
  getSourcedetails: 7500,
  'ApiActionNotifications.setInstallation': 25_000,
  'ApiActionNotifications.removeInstallation': 25_000,
  getLightsources: 3750,
};
