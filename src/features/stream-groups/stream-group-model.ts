import type { Resource } from '@app/feature/bound-rows';
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';

export const GROUP_MODE = {
  NONE: DEFS.CURRENTPUMPGROUPMODE_NONE,
  PERMANENT: DEFS.CURRENTPUMPGROUPMODE_PERMANENT,
  PERMANENTANTI: DEFS.CURRENTPUMPGROUPMODE_PERMANENTANTI,
  SEQUENCE1: DEFS.CURRENTPUMPGROUPMODE_SEQUENCE1,
  SEQUENCE2: DEFS.CURRENTPUMPGROUPMODE_SEQUENCE2,
  SURGE1: DEFS.CURRENTPUMPGROUPMODE_SURGE1,
  SURGE2: DEFS.CURRENTPUMPGROUPMODE_SURGE2,
  RANDOM: DEFS.CURRENTPUMPGROUPMODE_RANDOM,
  FLOWSENSORCONTROLLED: 8,
} as const;

export enum WaveForm {
  None,
  Sinus,
  Square,
}

export enum WavePattern {
  Random,
  Swelling,
  Oscillating,
  Uniform,
}

/** What lets an interval run. */
export enum ActivationMode {
  StartEndTime,
  Timer,
  SwitchChannel,
  Activities,
}

/** The most intervals of a group. */
export const CURRENTPUMPGROUPPARASETCOUNT = 12;

/** How the pumps of a group make waves: its standard, or an interval that takes its place for a time. */
export interface CurrentPumpGroupParaSet {
  readonly description: string;
  /** One of `GROUP_MODE`. */
  readonly Mode: number;
  readonly ActivationMode: ActivationMode;
  /** The sensor by which the flow is controlled, counted from 0. */
  readonly FlowSensorIndex: number;
  /** Two bits that only the device understands. */
  readonly Reserved: number;
  /** Times of day; empty for the standard. An end before the start lies on the next day. */
  readonly Start: string;
  readonly End: string;
  /** Counted from 0 the timer or the switch channel, or a bit for each activity. */
  readonly ActivationDetails: number;
  /** How long each step of the mode lasts. */
  readonly MinDuration: string;
  readonly MaxDuration: string;
  readonly WaveForm: WaveForm;
  readonly WavePattern: WavePattern;
  /** Seconds. */
  readonly MinWaveDuration: number | null;
  readonly MaxWaveDuration: number | null;
  /** Percent. */
  readonly RandomReduction: number | null;
  readonly WaveIntensity: number | null;
}

/** What a pump does during the feed pauses to which it reacts. */
export enum FeedpauseMode {
  Uninvolved = DEFS.CURRENTPUMPFPMODE_UNINVOLVED,
  Minimum = DEFS.CURRENTPUMPFPMODE_MINIMUM,
  Off = DEFS.CURRENTPUMPFPMODE_OFF,
}

/** The settings of a pump, in percent of its power. */
export interface CurrentPump extends Resource {
  readonly description: string;
  readonly Min: number | null;
  readonly Max: number | null;
  readonly NightValue: number | null;
  readonly ThunderstormValue: number | null;
  /** It stands still while its group does nothing. */
  readonly PumpInactivityMode: boolean;
  readonly AtFeedPause_Mode: FeedpauseMode;
  /** Counted from 0. */
  readonly AtFeedPause: readonly number[];
}

/** What the pump controller tells of a pump. */
export interface CompletePumpInfo {
  readonly Model: number;
  /** 0: all is well. */
  readonly State: number;
  /** °C. */
  readonly Temperature: number;
  /** Volts. */
  readonly PSUVoltage: number;
  readonly RPM: number;
}

/** What a pump does now. */
export interface PumpState {
  /** Percent. */
  readonly power: number | null;
  readonly info: CompletePumpInfo | null;
}

/** Pumps that make the current together. */
export interface StreamGroupPara extends Resource {
  readonly description: string;
  /** Its pumps, counted from 0. */
  readonly assigned: readonly number[];
  /** The settings of those that it had when it was read. */
  readonly Pumps: readonly CurrentPump[];
  /** The standard first, then the intervals in the order of their slots in the device. */
  readonly sets: readonly CurrentPumpGroupParaSet[];
  /** At night each pump runs with its own night value. */
  readonly NightDecActive: boolean;
  readonly NightDecStart: string;
  readonly NightDecEnd: string;

  // What is measured stands beside the lists above: so it goes on while these are edited.
  /** The slot of the interval that runs; any other number for the standard. */
  readonly ActInterval: number | null;
  /** By the index of the pump. */
  readonly states: Readonly<Record<number, PumpState>>;
}

/** Times and durations, in the form that time rows give them. */
export const clockText = (seconds: number): string => new Date(seconds * 1000).toISOString().replace('.000', '');

const DAY = 86_400;
/** NaN where there is no time. */
export const secondsOf = (text: string): number => (Date.parse(text) / 1000) % DAY;

export const EMPTY_SET: CurrentPumpGroupParaSet = {
  description: '',
  Mode: GROUP_MODE.NONE,
  ActivationMode: ActivationMode.StartEndTime,
  FlowSensorIndex: 0,
  Reserved: 0,
  Start: '',
  End: '',
  ActivationDetails: 0,
  MinDuration: clockText(0),
  MaxDuration: clockText(0),
  WaveForm: WaveForm.None,
  WavePattern: WavePattern.Random,
  MinWaveDuration: null,
  MaxWaveDuration: null,
  RandomReduction: 0,
  WaveIntensity: 100,
};

export const EMPTY_PUMP: CurrentPump = {
  resourceIndex: 0,
  description: '',
  Min: null,
  Max: null,
  NightValue: null,
  ThunderstormValue: null,
  PumpInactivityMode: false,
  AtFeedPause_Mode: FeedpauseMode.Uninvolved,
  AtFeedPause: [],
};

export const EMPTY_STATE: PumpState = { power: null, info: null };

export const EMPTY_GROUP: StreamGroupPara = {
  resourceIndex: 0,
  description: '',
  assigned: [],
  Pumps: [],
  sets: [EMPTY_SET],
  NightDecActive: false,
  NightDecStart: clockText(0),
  NightDecEnd: clockText(0),
  ActInterval: null,
  states: {},
};

/** The interval that runs by its place among the sets; 0 for the standard. */
export function runningSet({ ActInterval, sets }: Pick<StreamGroupPara, 'ActInterval' | 'sets'>): number {
  const place = (ActInterval ?? -1) + 1;
  return place > 0 && place < sets.length ? place : 0;
}
