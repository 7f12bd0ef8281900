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

/** What a timer's properties word holds. */
export interface TimerProps {
  Reserved: number;
  SwitchMode: TIMER_SWITCHMODE;
  DayMode: TIMER_DAYMODE;
  /** The slots in use; when dosing automatically the doses a day. */
  TimesCount: number;
}

/** One timer. Null stands for what it has only in other modes. */
export interface TimerPara {
  resourceIndex: number;
  description: string;
  Reserved: number;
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
  Reserved: 0,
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

export const ConvertTimerPropsWordToStruct = (word: number): TimerProps => ({
  Reserved: word & 127,
  SwitchMode: (word >> 7) & 7,
  DayMode: (word >> 10) & 1,
  TimesCount: (word >> 11) & 31,
});

export const ConvertTimerPropsStructToWord = ({ Reserved, SwitchMode, DayMode, TimesCount }: TimerProps): number =>
  (TimesCount << 11) | (DayMode << 10) | (SwitchMode << 7) | Reserved;

/** The weekdays of a mask, a bit for each from Monday on. */
export const weekdaysOf = (mask: number): number[] => [0, 1, 2, 3, 4, 5, 6].filter((day) => (mask >> day) & 1);

export const maskOf = (weekdays: readonly number[]): number => weekdays.reduce((mask, day) => mask | (1 << day), 0);

/**
 * Days until the next run. The device keeps the day on which the cycle runs, counted from one that the interval divides; such
 * a day may already have passed in this cycle.
 */
export function dayOffsetOf(stored: number, today: number, interval: number | null): number {
  if (!interval) return 0;
  const days = stored - (today % interval);
  return days < 0 ? days + interval : days;
}

export const storedDayOffset = (days: number, today: number, interval: number): number => (today % interval) + days;
