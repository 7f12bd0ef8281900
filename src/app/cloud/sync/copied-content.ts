import type { AppSettings } from '@app/services/app-settings';
import type { ManagedDevice } from '@core/model/managed-device';

/** What each phone has of its own. */
const LOCAL_SETTINGS: readonly (keyof AppSettings)[] = [
  'MyQuarvUser',
  'MyQuarvPassphrase',
  'MyQuarvActive',
  'MyQuarvKeepDemo',
  'UseCloudStorage',
  'OfflineModeEnabled',
  'Language',
  'LastReleaseNotesDisplayed',
  'QuarvFirmwareCollection',
  'QuarvFirmwareCollectionDownloadTimestamp',
  'pushNotificationsParas',
];

/** Names that would reach into the language itself. */
const FORBIDDEN = ['__proto__', 'constructor', 'prototype'];

const YEAR = 365 * 24 * 60 * 60;

/** The part of the settings that all phones of an account share, of their own or of those that the cloud has sent. */
export function sharedSettings(settings: Partial<AppSettings>): Partial<AppSettings> {
  const omitted: readonly string[] = [...LOCAL_SETTINGS, ...FORBIDDEN];
  return Object.fromEntries(Object.entries(settings).filter(([key]) => !omitted.includes(key)));
}

/** The devices as they are sent: without what was read from them, and without pages of devices that nobody uses any more. */
export function sharedDevices(devices: readonly ManagedDevice[], now = Date.now() / 1000): ManagedDevice[] {
  return devices
    .filter(({ WebinterfaceTimestamp: used }) => !used || used > now - YEAR)
    .map((device) => ({ ...device, codeDataPairs: [] }));
}

export const settingsContent = (settings: AppSettings): string => ordered(sharedSettings(settings));

/** What the app itself notes down about a device is no change. */
export const devicesContent = (devices: readonly ManagedDevice[]): string =>
  ordered(
    sharedDevices(devices).map(({ pushNotificationsParas, ...device }) => ({
      ...device,
      apiQuarvDevice: undefined,
      pushNotificationsParas: pushNotificationsParas && { ...pushNotificationsParas, lastSyncTimestamp: undefined },
    })),
  );

/** The order of fields comes from how a record was made. */
const ordered = (value: unknown): string =>
  JSON.stringify(value, (_, part: unknown) =>
    typeof part === 'object' && part !== null && !Array.isArray(part)
      ? Object.fromEntries(Object.entries(part).sort(([one], [other]) => (one < other ? -1 : 1)))
      : part,
  );
