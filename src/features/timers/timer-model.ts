import { DAYMODE, type RunDays } from '@app/feature/run-days';

/** What a timer does at the times of its plan. The numbers are the device's. */
export enum TIMER_SWITCHMODE {
  NORMAL,
  SHORT,
  AUTODOSING,
  MANUDOSING,
  STARTEVENT,
  CYCLIC,
  FEEDER,
}

/** The device has no room for more times in one timer. */
export const TIMERTIMESCOUNT = 8;

/** One slot of a timer's plan. What it holds depends on the switch mode: `timer-times.ts` tells. */
export interface TimerTime {
  Start: number;
  End_Duration: number;
}

/** One timer. Null stands for what it has only in other modes. */
export interface TimerPara extends RunDays {
  resourceIndex: number;
  description: string;
  switchMode: TIMER_SWITCHMODE;
  /** In the order in which the plan shows them. */
  Switchtimes: readonly TimerTime[];
  dosingsPerDay: number | null;
  /** mL. */
  RatePerDosing: number | null;
  /** mL a minute. */
  Flowrate: number | null;
}

export const EMPTY_TIMER: TimerPara = {
  resourceIndex: 0,
  description: '',
  switchMode: TIMER_SWITCHMODE.NORMAL,
  Switchtimes: [],
  dosingsPerDay: null,
  RatePerDosing: null,
  Flowrate: null,
  dayMode: DAYMODE.DOW,
  weekdays: [],
  interval: 1,
  startIntervalOffset: 0,
  today: 0,
};
