/*
 * Carries out the actions of the cloud service, in two tables by name: those that need no login
 * and those that get the account of the login. `Cloud.perform` looks an action up, turns what it
 * returns into the reply's data and a thrown `Refusal` into the reply's status. The actions change
 * the accounts and devices of the shared `CloudState` in place, so the next request sees the
 * result. Some build on each other: a code must be sent before it is verified, and a device must
 * get a security key before somebody can claim it with that key.
 */
import type { ApiQuarvDevice } from '@core/model/cloud-device';
import type { ApiLightsource } from '@core/model/light-spectrum';
import type { LogbookMeasurementValue, LogbookSourceDetails } from '@core/model/logbook-records';
import { Account, type CloudDevice, type CodeUse, type Share, type User } from './accounts';
import type { Enquiry, Logbook } from './logbook';
import type { PushService } from './push-service';

/** What an action comes with; each has some of it. */
export interface Parameters extends Enquiry {
  /**
   * `Cloud.login` refuses with 902 when this differs from the name in the login; left out, it
   * counts as equal.
   */
  authAccountName?: string;
  /**
   * Names the action when a request has no `X-ActionType` and its context is
   * 'ApiActionLightsource'.
   */
  type?: string;
  context?: string;
  applicationUser?: User;
  passphrasePair?: { passphraseCurrent?: string; passphraseNew?: string };
  code?: string;
  myQuarvID?: number;
  sharedUser?: Share;
  securityKey?: number;
  apiQuarvDevice?: ApiQuarvDevice;
  apiStorageAppSettings?: unknown;
  apiStorageManagedDevices?: unknown;
  measurementValues?: readonly LogbookMeasurementValue[];
  sourcedetails?: readonly LogbookSourceDetails[];
  includeLogbookCategories?: boolean;
  includeSensorCategories?: boolean;
  installation?: { PushChannel: string };
  quarvdevices?: readonly ApiQuarvDevice[];
}

/** What actions work on. */
export interface CloudState {
  readonly accounts: Account[];
  /**
   * The push service holds this same array, so entries are changed in place and the array isn't
   * replaced.
   */
  readonly devices: CloudDevice[];
  readonly push: PushService;
  readonly lightSources: readonly ApiLightsource[];
  /** Sends an e-mail with a code. */
  sendCode(userName: string, code: string): void;
}

/** Ends an action with another status than 200. */
export class Refusal {
  /**
   * Not an `Error`: `Cloud.perform` recognizes it by its class and lets everything else pass on.
   * What an action changed before throwing stays changed, so checks come first.
   */
  constructor(readonly status: number) {}
}

/** Does what is asked and tells the "Data" of the reply; `account` is that of the login. */
export type Action = (cloud: CloudState, parameters: Parameters, account: Account) => unknown;

/** These come without a login. */
export const OPEN_ACTIONS: Record<string, (cloud: CloudState, parameters: Parameters) => unknown> = {
  getLightsources: ({ lightSources }) => ({ apiLightsources: lightSources }),
  register: (cloud, { applicationUser }) => {
    // `PasswordHash` carries the passphrase itself, which `acceptable` tests. It is split off
    // because `user` is handed out again by `getApplicationUser`.
    const { PasswordHash, ...user } = applicationUser!;
    if (find(cloud, user.UserName)) throw new Refusal(997);
    // Throws on a bad passphrase before the account is added, so the name stays free for another
    // try.
    const account = new Account(user, acceptable(PasswordHash), false);
    cloud.accounts.push(account);
    // Doesn't go through `send`, as a new account has no earlier code to wait for. The time is
    // noted all the same, so `registerCodeSend` is refused with 992 within the next minute.
    cloud.sendCode(user.UserName, account.newCode('confirm'));
  },
  registerCodeSend: (cloud, { applicationUser }) => {
    const account = named(cloud, applicationUser);
    if (account.isConfirmed) throw new Refusal(991);
    send(cloud, account, 'confirm');
  },
  registerCodeVerify: (cloud, { applicationUser, code }) => {
    const account = named(cloud, applicationUser);
    // Only the last code sent for this use counts, for less than 15 minutes, and it must be a
    // string.
    if (!account.accepts('confirm', code)) throw new Refusal(994);
    account.isConfirmed = true;
  },
  passphraseChangeCodeSend: (cloud, { applicationUser }) => send(cloud, named(cloud, applicationUser), 'passphrase'),
  passphraseChangeCodeVerify: (cloud, { applicationUser, code, passphrasePair }) => {
    const account = named(cloud, applicationUser);
    if (!account.accepts('passphrase', code)) throw new Refusal(994);
    // When the new passphrase is refused with 996, the old one and the code stay valid, so the
    // same code serves for a second attempt.
    account.passphrase = acceptable(passphrasePair?.passphraseNew);
  },
};

export const ACTIONS: Record<string, Action> = {
  passphraseChange: (_, { passphrasePair }, account) => {
    if (passphrasePair?.passphraseCurrent !== account.passphrase) throw new Refusal(995);
    account.passphrase = acceptable(passphrasePair.passphraseNew);
  },
  delete: ({ accounts, devices }, _, account) => {
    const { UserName } = account.user;
    accounts.splice(accounts.indexOf(account), 1);
    for (const device of devices) {
      // The device stays in the list without an owner, so that somebody else can claim it.
      if (device.owner === UserName) device.giveTo(undefined);
      else unshare(device, UserName);
    }
  },
  getApplicationUser: (_, { applicationUser }, account) => own(account, applicationUser).user,
  setApplicationUser: (_, { applicationUser }, account) => {
    // `own` runs first and refuses a missing user or another name, so the name by which accounts
    // are found can't change here. The record is replaced as a whole: fields left out are lost.
    own(account, applicationUser).user = { ...applicationUser!, PasswordHash: undefined };
  },
  // The login before it does the work; `undefined` reaches the app as 'OK'.
  getAuthentication: () => undefined,

  getQuarvDevices: ({ devices }, _, { user }) =>
    devices.filter(({ owner }) => owner === user.UserName).map((device) => device.recordFor()),
  /** One of the user's own is among them, as it may be in the real one. */
  getQuarvDevicesShared: ({ devices }, _, { user }) => {
    const shared = devices.filter(({ shares }) => shares.some(({ userName }) => userName === user.UserName));
    // An owner isn't among the shares, so this record comes without a `permission`.
    const ownOne = devices.filter(({ owner }) => owner === user.UserName).slice(0, 1);
    return [...ownOne, ...shared].map((device) => device.recordFor(user.UserName));
  },
  quarvDevicesShared_loadUsers: ({ devices }, { myQuarvID }, account) =>
    ownDevice(devices, myQuarvID, account, 902).shares,
  quarvDevicesShared_addUser: (cloud, { myQuarvID, sharedUser }, account) => {
    const device = ownDevice(cloud.devices, myQuarvID, account, 902);
    const { userName } = sharedUser!;
    if (!find(cloud, userName)) throw new Refusal(921);
    if (userName === device.owner) throw new Refusal(922);
    // Removing an earlier share first makes a second call change the permissions instead of
    // listing the user twice.
    unshare(device, userName);
    device.shares.push(sharedUser!);
  },
  quarvDevicesShared_removeUser: ({ devices }, { myQuarvID, sharedUser }, account) => {
    // Who names himself may leave a device without owning it; removing anybody else takes the
    // owner.
    const isGuest = sharedUser!.userName === account.user.UserName;
    const device = devices.find(({ device }) => isGuest && device.cloudId === myQuarvID);
    unshare(device ?? ownDevice(devices, myQuarvID, account, 902), sharedUser!.userName);
  },
  setQuarvDeviceSecurityKey: ({ devices }, { apiQuarvDevice }) => {
    const device = devices.find(({ device }) => device.cloudId === apiQuarvDevice?.myQuarvID);
    // An unknown device is answered like one that is offline.
    if (!device?.isOnline) throw new Refusal(912);
    if (device.refusesKey) throw new Refusal(911);
    device.renewKey();
    return device.recordFor();
  },
  getQuarvDeviceSecurityKey: ({ devices }, { apiQuarvDevice, securityKey }, { user }) => {
    const device = devices.find(({ device }) => device.cloudId === apiQuarvDevice?.myQuarvID);
    // The key is checked before the owner: a wrong key gives 915 even for a device that is taken,
    // the right one 913.
    if (!device?.hasKey(securityKey)) throw new Refusal(915);
    if (device.owner) throw new Refusal(913);
    // Also clears the key, so each key serves for one claim.
    device.giveTo(user.UserName);
    device.displayName = apiQuarvDevice?.displayName ?? '';
  },
  removeQuarvDevice: ({ devices }, { apiQuarvDevice }, account) =>
    ownDevice(devices, apiQuarvDevice?.myQuarvID, account, 914).giveTo(undefined),
  setDetailsQuarvDevice: ({ devices }, { apiQuarvDevice }, account) => {
    ownDevice(devices, apiQuarvDevice?.myQuarvID, account, 914).displayName = apiQuarvDevice?.displayName ?? '';
  },

  // `null` tells that nothing is stored; `undefined` would be sent as 'OK'.
  getStorageAppSettings: (_, __, { stored }) => stored['apiStorageAppSettings'] ?? null,
  // `void` keeps the reply at 'OK'; without it everything stored for the account would be sent
  // back.
  setStorageAppSettings: (_, { apiStorageAppSettings }, { stored }) =>
    void Object.assign(stored, { apiStorageAppSettings }),
  getStorageManagedDevices: (_, __, { stored }) => stored['apiStorageManagedDevices'] ?? null,
  setStorageManagedDevices: (_, { apiStorageManagedDevices }, { stored }) =>
    void Object.assign(stored, { apiStorageManagedDevices }),

  getSourcedetails: ({ devices }, parameters, account) =>
    logbookOf(devices, parameters, account).getSources(
      !!parameters.includeLogbookCategories,
      !!parameters.includeSensorCategories,
    ),
  setSourcedetails: ({ devices }, parameters, account) =>
    logbookOf(devices, parameters, account).setSources(parameters.sourcedetails!),
  removeSourcedetails: ({ devices }, parameters, account) =>
    logbookOf(devices, parameters, account).removeSources(parameters.sourcedetails!),
  setMeasurementValues: ({ devices }, parameters, account) =>
    logbookOf(devices, parameters, account).set(parameters.measurementValues!),
  getMeasurementValuesLogbook: ({ devices }, parameters, account) => {
    const entries = logbookOf(devices, parameters, account).get(parameters);
    // No entries is a status of its own, not an empty list.
    if (!entries.length) throw new Refusal(201);
    return entries;
  },

  'ApiActionNotifications.setInstallation': ({ push }, { installation, quarvdevices = [], ...words }, { user }) =>
    push.install(installation!.PushChannel, { user: user.UserName, quarvdevices, words: { ...words } }),
  'ApiActionNotifications.removeInstallation': ({ push }, { installation }) => push.remove(installation!.PushChannel),
};

/**
 * Names must match exactly, capitals included.
 */
export const find = ({ accounts }: Pick<CloudState, 'accounts'>, userName?: string): Account | undefined =>
  accounts.find(({ user }) => user.UserName === userName);

function named(cloud: CloudState, user?: User): Account {
  const account = find(cloud, user?.UserName);
  if (!account) throw new Refusal(999);
  return account;
}

function own(account: Account, user?: User): Account {
  if (user?.UserName !== account.user.UserName) throw new Refusal(902);
  return account;
}

/**
 * Somebody else's device and an unknown one are refused alike, with the status that the calling
 * action passes in.
 */
function ownDevice(
  devices: CloudDevice[],
  cloudId: number | undefined,
  { user }: Account,
  status: number,
): CloudDevice {
  const device = devices.find(({ device, owner }) => device.cloudId === cloudId && owner === user.UserName);
  if (!device) throw new Refusal(status);
  return device;
}

/** Guests write into it too. */
function logbookOf(devices: CloudDevice[], { myQuarvID }: Parameters, { user }: Account): Logbook {
  const device = devices.find(({ device }) => device.cloudId === myQuarvID);
  // Being listed is enough, whatever the permission says.
  const isGuest = device?.shares.some(({ userName }) => userName === user.UserName);
  if (!device || !(isGuest || device.owner === user.UserName)) throw new Refusal(902);
  return device.logbook;
}

function unshare(device: CloudDevice, userName: string): void {
  device.shares = device.shares.filter((share) => share.userName !== userName);
}

function send(cloud: CloudState, account: Account, use: CodeUse): void {
  // Must come before `newCode`, which resets the time. Each use has its own minute: a code for
  // 'confirm' doesn't hold up one for 'passphrase'.
  if (account.hasJustGot(use)) throw new Refusal(992);
  cloud.sendCode(account.user.UserName, account.newCode(use));
}

/** The cloud takes no passphrase without a digit, a capital and a small letter. */
function acceptable(passphrase: unknown): string {
  // A missing passphrase becomes an empty text and is refused like a weak one. At least six
  // characters are needed: 'Reef2025' passes, 'reef2025' lacks the capital and 'Ree25' is too
  // short.
  const text = String(passphrase ?? '');
  if (!/^(?=.*\d)(?=.*[a-z])(?=.*[A-Z]).{6,}$/.test(text)) throw new Refusal(996);
  return text;
}
