import { type ApiQuarvDevice, SharedDevicePermission } from '@core/model/cloud-device';
import { ALLDEV_CODES } from '@core/model/codes/shared-codes';
import type { SimulatedDevice } from '../device-types';
import { Logbook } from './logbook';

const MINUTE = 60_000;

/** What people tell of themselves. Further fields are kept as they come. */
export interface User {
  UserName: string;
  [field: string]: unknown;
}

/** For which of an account's two needs a code was sent. */
export type CodeUse = 'confirm' | 'passphrase';

/** What the cloud knows of one of its users. */
export class Account {
  /** The copies of settings and device list, by the name of their record. */
  readonly stored: Record<string, unknown> = {};
  private readonly codes: Partial<Record<CodeUse, { code: string; time: number }>> = {};

  constructor(
    public user: User,
    public passphrase: string,
    public isConfirmed: boolean,
  ) {}

  /** Whether the last code was sent less than a minute ago. */
  hasJustGot(use: CodeUse): boolean {
    return Date.now() - (this.codes[use]?.time ?? -Infinity) < MINUTE;
  }

  newCode(use: CodeUse): string {
    const code = String(Math.floor(100_000 + 900_000 * Math.random()));
    this.codes[use] = { code, time: Date.now() };
    return code;
  }

  accepts(use: CodeUse, code: unknown): boolean {
    const sent = this.codes[use];
    return sent?.code === code && Date.now() - sent!.time < 15 * MINUTE;
  }
}

/** Somebody else who may see a device. */
export interface Share {
  userName: string;
  permissions: SharedDevicePermission;
}

/** A device that is connected to the cloud, whoever it belongs to. */
export class CloudDevice {
  owner?: string;
  shares: Share[] = [];
  isOnline = true;
  /** It doesn't acknowledge a new security key. */
  refusesKey = false;
  readonly logbook = new Logbook();
  private key?: number;

  constructor(
    readonly device: SimulatedDevice,
    readonly productID: number,
    public displayName: string,
  ) {}

  /** As the cloud tells it to a user. */
  recordFor(userName?: string): ApiQuarvDevice {
    const { cloudId: myQuarvID, serialNumber } = this.device;
    const share = this.shares.find((share) => share.userName === userName);
    const { displayName, productID, owner } = this;
    return {
      myQuarvID,
      displayName,
      productID,
      serialNumber,
      userName: owner,
      ...(share && { permission: share.permissions }),
    };
  }

  /** The device shows its new key two seconds later, to whoever stands before it. */
  renewKey(): void {
    const key = Math.floor(100_000 + 900_000 * Math.random());
    this.key = key;
    setTimeout(() => this.device.set(ALLDEV_CODES.CODE_ALLDEV_MYQUARV_SECURITYKEY, key), 2000).unref();
  }

  hasKey(key: unknown): boolean {
    return this.key !== undefined && this.key === key;
  }

  /** Makes it somebody's, or nobody's. */
  giveTo(owner?: string): void {
    this.owner = owner;
    this.shares = [];
    this.key = undefined;
  }
}

const account = (UserName: string, passphrase: string, isConfirmed = true) =>
  new Account(
    { UserName, Email: UserName, FirstName: '', LastName: '', City: '', Country: '' },
    passphrase,
    isConfirmed,
  );

export const startAccounts = (): Account[] => [
  account('anna@example.com', 'Reef2025'),
  account('ben@example.com', 'Coral77x'),
  account('new@example.com', 'Shrimp3x', false),
  account('demo@example.com', 'Demo2025'),
];

const { None, Read, ReadWrite } = SharedDevicePermission;

/** Whose devices there are at the start, by their names, and what Anna may do with those of others. */
export const START_OWNERS: Record<string, { owner: string; forAnna?: SharedDevicePermission }> = {
  'Reef tank': { owner: 'anna@example.com' },
  'Frag light': { owner: 'anna@example.com' },
  'Nano tank': { owner: 'ben@example.com', forAnna: ReadWrite },
  'Calcium doser': { owner: 'ben@example.com', forAnna: Read },
  'Planted tank': { owner: 'ben@example.com', forAnna: None },
  'Demo tank': { owner: 'demo@example.com' },
};
