import { Family, type FamilyName } from '../family';
import { MINIMUM_FIRMWARE, type Versions } from './minimum-firmware';

type Table = typeof MINIMUM_FIRMWARE;

/** What decides on what a device can do. */
export interface DeviceVersions {
  readonly family: Family;
  readonly firmwareVersion?: number;
  readonly wifiFirmwareVersion?: number;
}

/** Whether a device's firmware has something, by its place in the table of firmware versions. */
export function supports<Feature extends keyof Table>(
  { family, firmwareVersion = 0 }: DeviceVersions,
  feature: Feature,
  what: keyof Table[Feature] & string,
): boolean {
  const versions = MINIMUM_FIRMWARE[feature][what] as Versions;
  const version = versions[Family[family] as FamilyName] ?? versions.others ?? Infinity;
  return what.includes('Max') ? firmwareVersion <= version : firmwareVersion >= version;
}
