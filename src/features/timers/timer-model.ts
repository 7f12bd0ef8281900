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

export enum TIMER_DAYMODE {
  /** On certain weekdays. */
  DOW,
  /** Every so many days. */
  INTERVAL,
}

/** The device has no room for more times in one timer. */
export const TIMERTIMESCOUNT = 8;

/** One slot of a timer's plan. What it holds depends on the switch mode: `timer-times.ts` tells. */
export interface TimerTime {
  Start: number;
  End_Duration: number;
}

/** One timer. Null stands for what it has only in other modes. */
export interface TimerPara {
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

  dayMode: TIMER_DAYMODE;
  /** 0 stands for Monday. */
  weekdays: readonly number[];
  /** Days from one run to the next, and from today to the next one. */
  timerInterval: number | null;
  DayOffset: number | null;
  /** The device's date, in its own days. */
  today: number;
}

export const EMPTY_TIMER: TimerPara = {
  resourceIndex: 0,
  description: '',
  switchMode: TIMER_SWITCHMODE.NORMAL,
  Switchtimes: [],
  dosingsPerDay: null,
  RatePerDosing: null,
  Flowrate: null,
  dayMode: TIMER_DAYMODE.DOW,
  weekdays: [],
  timerInterval: 1,
  DayOffset: 0,
  today: 0,
};

/**
 * Days until the next run. The device keeps a day on which the cycle runs, counted from one that the interval divides; it may lie
 * in a later cycle, or have passed in this one.
 */
export function dayOffsetOf(stored: number, today: number, interval: number | null): number {
  if (!interval) return 0;
  return (((stored - today) % interval) + interval) % interval;
}

export const storedDayOffset = (days: number, today: number, interval: number): number => (today % interval) + days;
