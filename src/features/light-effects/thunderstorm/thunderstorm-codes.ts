import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { type CodePlan, planRows } from '../code-plan';

/** A planned thunderstorm. */
export interface ThunderstormTime {
  /** Minutes after midnight. */
  readonly start: number;
  /** Minutes. */
  readonly duration: number;
}

/** What thunderstorms do to the light, and when they come. What the device hasn't told is null. */
export interface ThunderstormPara extends Resource {
  /** In the order of the day. */
  readonly thunderstormTimes: readonly ThunderstormTime[] | null;
  /** Of the planned ones. */
  readonly weekdays: readonly number[] | null;
  readonly intensity: number | null;
  /** Percent. */
  readonly darkening: number | null;
  readonly flashBrightness: number | null;
  /** Of those that come at random, and how long it takes until the next one. */
  readonly rndDuration: number | null;
  readonly rndMinWait: number | null;
  readonly rndMaxWait: number | null;
}

export const THUNDERSTORM_PLAN: CodePlan<ThunderstormPara, ThunderstormTime> = {
  field: 'thunderstormTimes',
  count: 'THUNDERSTORM_COUNT',
  most: 4,
  codes: [
    { code: 'THUNDERSTORM_START1', ...packed<ThunderstormTime>({ start: [0, 16] }, 'cleared') },
    { code: 'THUNDERSTORM_DURATION1', ...packed<ThunderstormTime>({ duration: [0, 16] }, 'cleared') },
  ],
  order: (one, other) => one.start - other.start || one.duration - other.duration,
};

export const THUNDERSTORM: Table<ThunderstormPara> = {
  empty: {
    resourceIndex: 0,
    thunderstormTimes: null,
    weekdays: null,
    intensity: null,
    darkening: null,
    flashBrightness: null,
    rndDuration: null,
    rndMinWait: null,
    rndMaxWait: null,
  },
  rows: [
    ...planRows(THUNDERSTORM_PLAN),
    { code: 'THUNDERSTORM_FLASHBRIGHTNESS', field: 'flashBrightness' },
    { code: 'THUNDERSTORM_INTENSITY', field: 'intensity' },
    { code: 'THUNDERSTORM_DARKENING', field: 'darkening' },
    { code: 'THUNDERSTORM_RNDDURATION', field: 'rndDuration' },
    { code: 'THUNDERSTORM_RNDMAXWAIT', field: 'rndMaxWait' },
    { code: 'THUNDERSTORM_RNDMINWAIT', field: 'rndMinWait' },
    { code: 'THUNDERSTORM_DOW', ...packed<ThunderstormPara>({ weekdays: { from: 0, count: 7 } }, 'cleared') },
  ],
};
