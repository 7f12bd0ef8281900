import { Family, type FamilyName } from '../family';
import { familyOfModel } from '../family-of-model';
import { FAMILY_LIMITS } from './family-limits';
import { INPUT_LIMITS } from './input-limits';
import { MINIMUM_FIRMWARE, type Versions } from './minimum-firmware';
import { SENSOR_LIMITS, type SensorLimits } from './sensor-limits';
import type { DeviceVersions } from './supports';

type Table = typeof MINIMUM_FIRMWARE;
type FirmwareOf<Row> = { [Field in keyof Row]: Row[Field] extends { others: number } ? number : number | undefined };
type Minima = { [Row in Exclude<keyof Table, 'sensor'>]: FirmwareOf<Table[Row]> };

type DeepReadonly<T> = { readonly [Key in keyof T]: DeepReadonly<T[Key]> };

export type SensorValidationParas = DeepReadonly<SensorLimits & FirmwareOf<Table['sensor']>>;

/** By feature: the first firmware versions that have something, and the limits of what may be typed in. */
export type ValidationParas = DeepReadonly<Minima & typeof INPUT_LIMITS> & {
  /** By `SensorType`. */
  readonly sensor: Readonly<Record<number, SensorValidationParas | undefined>>;
};

const known = new Map<string, ValidationParas>();

/**
 * The limits of a connected device at its firmware, or of a device model at the given one. Without a known family those that
 * most families have. Shared by all who ask: copy what you want to change.
 */
export function getValidationParas(device: DeviceVersions | number | undefined, firmware = 0): ValidationParas {
  const family = typeof device === 'number' ? familyOfModel(device) : device?.family;
  const version = (typeof device === 'object' && device.firmwareVersion) || firmware;
  const key = `${family}/${version}`;
  const paras = known.get(key) ?? parasOf(family, version);
  known.set(key, paras);
  return paras;
}

/** Whether the app can work with a device, which must have at least the firmware versions that its family needs. */
export function checkSystemRequirements(device: DeviceVersions | undefined, firmware = 0, wifiFirmware = 0): boolean {
  if (!device) return false;
  const { minFirmware, minWifiFirmware } = getValidationParas(device).systemRequirements;
  return (
    minFirmware <= (device.firmwareVersion || firmware) &&
    minWifiFirmware <= (device.wifiFirmwareVersion || wifiFirmware)
  );
}

function parasOf(family: Family | undefined, version: number): ValidationParas {
  const paras = structuredClone({ ...INPUT_LIMITS, sensor: SENSOR_LIMITS });
  for (const { limits, from = 0, ...entry } of FAMILY_LIMITS)
    if (entry.family === family && from <= version) merge(paras, limits);

  const { sensor, ...features } = minimaOf(family);
  merge(paras, features);
  for (const limits of Object.values(paras.sensor)) Object.assign(limits!, sensor);
  return paras as unknown as ValidationParas;
}

function minimaOf(family: Family | undefined): Record<string, Record<string, number | undefined>> {
  const column = family === undefined ? 'others' : (Family[family] as FamilyName);
  const versions = (row: Record<string, Versions>) =>
    Object.fromEntries(Object.entries(row).map(([field, versions]) => [field, versions[column] ?? versions.others]));
  return Object.fromEntries(Object.entries(MINIMUM_FIRMWARE).map(([feature, row]) => [feature, versions(row)]));
}

function merge(target: Record<string, unknown>, changes: object): void {
  for (const [key, value] of Object.entries(changes)) {
    if (typeof value === 'object') merge((target[key] ??= {}) as Record<string, unknown>, value);
    else target[key] = value;
  }
}
