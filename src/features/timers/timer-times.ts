import { minutesBetween, overlap } from '@app/feature/time-plan';
import { TIMER_SWITCHMODE, TIMERTIMESCOUNT, type TimerPara, type TimerTime } from './timer-model';

const { NORMAL, SHORT, MANUDOSING, CYCLIC, FEEDER } = TIMER_SWITCHMODE;

/** What the second number of a slot says, beside the start as a time of day. */
export type SlotEnd = 'time' | 'duration' | 'dose' | 'portions' | 'nothing';

const ENDS: Partial<Record<TIMER_SWITCHMODE, SlotEnd>> = {
  /** Minutes after midnight, as the start. */
  [NORMAL]: 'time',
  /** Seconds. */
  [SHORT]: 'duration',
  /** mL. */
  [MANUDOSING]: 'dose',
  [FEEDER]: 'portions',
};

export const endOf = (mode: TIMER_SWITCHMODE): SlotEnd => ENDS[mode] ?? 'nothing';

/**
 * One row of the plan. A cyclic one takes two slots: the shortest and longest wait in seconds until the timer switches on, and
 * the same until it switches off.
 */
export type PlanEntry = readonly TimerTime[];

const slotsPerEntry = (mode: TIMER_SWITCHMODE): number => (mode === CYCLIC ? 2 : 1);

export function entriesOf({ Switchtimes, switchMode }: Pick<TimerPara, 'Switchtimes' | 'switchMode'>): PlanEntry[] {
  const size = slotsPerEntry(switchMode);
  return Switchtimes.flatMap((_, i) => (i % size ? [] : [Switchtimes.slice(i, i + size)]));
}

/** In cyclic mode the order is people's own. */
function sorted(times: readonly TimerTime[], mode: TIMER_SWITCHMODE): readonly TimerTime[] {
  if (mode === CYCLIC) return times;
  return times.toSorted((a, b) => a.Start - b.Start || a.End_Duration - b.End_Duration);
}

/** The times as the device has them, in the order of the plan; the half of a pair that it doesn't have is no wait at all. */
export function planned(timer: TimerPara): TimerPara {
  const { Switchtimes, switchMode } = timer;
  const missing = Switchtimes.length % slotsPerEntry(switchMode);
  const times = missing ? [...Switchtimes, { Start: 0, End_Duration: 0 }] : Switchtimes;
  return { ...timer, Switchtimes: sorted(times, switchMode) };
}

/** The times after an entry has taken the place of another one; an empty one stands for no entry. */
export function replaceEntry(timer: TimerPara, old: PlanEntry, entry: PlanEntry): readonly TimerTime[] {
  const { Switchtimes, switchMode } = timer;
  const place = old.length ? Switchtimes.indexOf(old[0]!) : Switchtimes.length;
  // The timer has been read anew meanwhile.
  if (place < 0) return Switchtimes;
  return sorted(Switchtimes.toSpliced(place, old.length, ...entry), switchMode);
}

/** There is no room for one more entry. */
export const isFull = ({ Switchtimes, switchMode }: TimerPara): boolean =>
  Switchtimes.length + slotsPerEntry(switchMode) > TIMERTIMESCOUNT;

/** Entries run into each other, or begin together. */
export function hasOverlap({ Switchtimes, switchMode }: TimerPara): boolean {
  if (switchMode === CYCLIC) return false;
  const end = endOf(switchMode);
  const lengthOf = ({ Start, End_Duration }: TimerTime) =>
    end === 'time' ? minutesBetween(Start, End_Duration) : end === 'duration' ? End_Duration / 60 : 0;
  return overlap(Switchtimes.map((time) => ({ start: time.Start, length: lengthOf(time) })));
}
