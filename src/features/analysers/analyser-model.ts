import { type Range, verdictWithin } from '@app/widgets/good-range';

/** What the app knows of either analyser. Null stands for what isn't known, or hasn't been measured yet. */
export interface AnalyserPara {
  resourceIndex: number;

  enabled: boolean;
  recordMeasurement: boolean;
  /** A timer starts the measurements; otherwise there are so many a day. */
  automeasurementMode: boolean;
  measPerDay: number | null;
  /** Counted from 0. */
  automeasurementTimer: number | null;
  /** When one of the day's measurements always takes place. */
  syncTime: string;
  /** The dosing pump of the water sample, counted from 0. */
  pumpChannelProbe: number | null;
  /** mL. */
  probeTubeVolume: number | null;

  actState: number | null;
  lastError: number | null;
  currentAction: number | null;
  /** The time of the last valid measurement, by the device's clock. */
  lastMeasTime: string | null;
}

/** "Enabled" only once the device has said so: screens would open that must stay closed. */
export const EMPTY_ANALYSER: AnalyserPara = {
  resourceIndex: 0,
  enabled: false,
  recordMeasurement: false,
  automeasurementMode: false,
  measPerDay: null,
  automeasurementTimer: null,
  syncTime: '',
  pumpChannelProbe: null,
  probeTubeVolume: null,
  actState: null,
  lastError: null,
  currentAction: null,
  lastMeasTime: null,
};

/** An analyser's own numbers for what it can be in or at. */
export interface StatusWords {
  /** By the bits of its state, the most urgent first. */
  readonly states: readonly (readonly [mask: number, word: string])[];
  readonly errors: Readonly<Record<number, string>>;
  readonly actions: Readonly<Record<number, string>>;
}

const ALARMS: readonly (string | undefined)[] = ['LEAKAGE', 'RANGE'];

export interface Status {
  /** The last part of a text's key. */
  readonly word: string;
  /** It needs somebody's help. */
  readonly isTrouble: boolean;
}

/** A known error outranks what runs, and that outranks the state. Nothing where the device hasn't told its state. */
export function statusOf(words: StatusWords, analyser: AnalyserPara): Status | undefined {
  const { actState, lastError, currentAction } = analyser;
  if (actState === null) return undefined;
  const error = words.errors[lastError ?? 0];
  const action = lastError === 0 ? words.actions[currentAction ?? 0] : undefined;
  const state = words.states.find(([mask]) => (actState & mask) !== 0)?.[1];
  const word = error ?? action ?? state ?? 'OK';
  return { word, isTrouble: !!error || ALARMS.includes(word) };
}

/** A measured value on its scale, with the limits between which it is well. */
export interface AnalyserValue {
  /** A text's key. */
  readonly name: string;
  readonly value: number | null;
  readonly unit: string;
  readonly decimals: number;
  readonly min: number;
  readonly max: number;
  readonly good?: Range;
}

/** It needs somebody's help, or a value has left its limits. */
export const isInAlarm = (status: Status | undefined, values: readonly AnalyserValue[]): boolean =>
  !!status?.isTrouble ||
  values.some(({ value, good }) => value !== null && good && verdictWithin(value, good) !== 'good');

/** Nothing where no limits are set, as a new analyser has 0 for both, or where nothing lies between them. */
export const goodRange = (from: number | null, to: number | null): Range | undefined =>
  from === null || !to || from > to ? undefined : { from, to };
