import type { Resource } from '@app/feature/bound-rows';
import type { ModeWords } from './pump-modes';

/** Of a pump controller. */
export const VORTECH_PUMPCOUNT = 11;
/** The most of a pump. */
export const VORTECH_INTERVALCOUNT = 12;

/** How a pump runs at a time of day. */
export interface VTControllerPumpInterval {
  /** Minutes after midnight. An end before the start lies on the next day. */
  readonly Start: number;
  readonly End: number;
  readonly ModeAndData: ModeWords;
}

/** What a pump runs outside its intervals: the numbers that the pump controller gives them, and the names of their texts. */
export const DEFAULT_MODES = [
  { field: 'standard', number: 12, name: 'STANDARD' },
  { field: 'fallback', number: 13, name: 'FALLBACK' },
  { field: 'atFeedpause', number: 14, name: 'FEEDPAUSE' },
  { field: 'atThunderstorm', number: 15, name: 'THUNDERSTORM' },
  { field: 'atWaterChange', number: 16, name: 'AWC' },
  { field: 'atMaintenance', number: 17, name: 'MAINTENANCE' },
] as const;
export type DefaultMode = (typeof DEFAULT_MODES)[number];

/** A pump of another maker, which the pump controller drives by radio. */
export interface VTControllerPump extends Resource, Readonly<Record<DefaultMode['field'], ModeWords | null>> {
  /** It belongs to the pump controller; null until that has told it. */
  readonly isAssigned: boolean | null;
  /** Its state, bit by bit. */
  readonly Status: number | null;
  readonly DeviceType: number | null;
  readonly Firmwareversion: string | null;
  readonly Serialnumber: string | null;
  /** The interval that runs, counted from 0, or the number of one of the `DEFAULT_MODES`. */
  readonly ActiveInterval: number | null;
  // For which of these the pump leaves its intervals, each counted from 0.
  readonly Maintenance: readonly number[] | null;
  readonly AWC: readonly number[] | null;
  readonly Feedpause: readonly number[] | null;
  readonly Thunderstorm: boolean | null;
  /** In the order of their places in the pump controller. */
  readonly PumpIntervals: readonly VTControllerPumpInterval[];
}

export const EMPTY_PUMP: VTControllerPump = {
  resourceIndex: 0,
  isAssigned: null,
  Status: null,
  DeviceType: null,
  Firmwareversion: null,
  Serialnumber: null,
  ActiveInterval: null,
  Maintenance: null,
  AWC: null,
  Feedpause: null,
  Thunderstorm: null,
  PumpIntervals: [],
  standard: null,
  fallback: null,
  atFeedpause: null,
  atThunderstorm: null,
  atWaterChange: null,
  atMaintenance: null,
};

const DEVICE_TYPES: Readonly<Record<number, string | undefined>> = {
  0: 'MP40W_WWD',
  1: 'MP10W_ECO',
  2: 'MP20W_ECO',
  3: 'MP40W_ECO',
  4: 'MP60W_ECO',
  11: 'MP10W_QUIET',
  41: 'MP40W_QUIET_UPDATED',
  42: 'MP40W_QUIET',
  61: 'MP60W_QUIET',
};

/** The names of texts. */
export const getDeviceName = (type: number): string => DEVICE_TYPES[type] ?? 'UNKNOWN';
export function getDeviceStatus(status: number): string {
  const [isResponding, isInBatteryMode] = [status & 32, status & 64];
  if (!isResponding) return 'NORESPONSE';
  if (getDeviceError(status)) return 'ERROR';
  return isInBatteryMode ? 'BATTERYMODE' : 'NONE';
}
export const getDeviceError = (status: number): number => status & 15;

/** Puts the intervals in the order of the day. */
export const sortIntervals = (intervals: readonly VTControllerPumpInterval[]): readonly VTControllerPumpInterval[] =>
  intervals.toSorted((one, other) => one.Start - other.Start || one.End - other.End);

/** The number as the pump controller tells it, with a point after its first digit; nothing for a version that it doesn't know. */
export const formatFirmware = (version = 0): string => (version < 10 ? '' : `${version}`.replace(/^./, '$&.'));
