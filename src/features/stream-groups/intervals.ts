import type { CurveEntry } from '@app/widgets/day-curve';
import { ActivationMode, clockText, type CurrentPumpGroupParaSet, GROUP_MODE, secondsOf } from './stream-group-model';

type Sets = readonly CurrentPumpGroupParaSet[];

/** Minutes. */
const DAY = 24 * 60;

const minutesOf = (text: string): number => Math.floor(secondsOf(text) / 60);

export const isTimed = ({ ActivationMode: mode }: CurrentPumpGroupParaSet): boolean =>
  mode === ActivationMode.StartEndTime;

/** Of two intervals that hold, the device runs the earlier one: so those by time of day come last, in their order. */
const getIntervalPriority = (set: CurrentPumpGroupParaSet): number => (isTimed(set) ? 2000 + minutesOf(set.Start) : 0);

/** Puts the intervals in order, and lets each one by time of day last at most until the next one starts. None is lost. */
export function sortIntervals([standard, ...intervals]: Sets): Sets {
  const sorted = intervals.toSorted((one, other) => getIntervalPriority(one) - getIntervalPriority(other));
  const timed = sorted.filter(isTimed);
  const shortened = timed.map((set, i) => {
    const next = timed[i + 1] ?? timed[0]!;
    const start = minutesOf(set.Start);
    const room = minutesOf(next.Start) - start + (timed[i + 1] ? 0 : DAY);
    const length = (minutesOf(set.End) - start + DAY) % DAY;
    return length > room ? { ...set, End: next.Start } : set;
  });
  return [standard!, ...sorted.filter((set) => !isTimed(set)), ...shortened];
}

/** The places of the intervals that have no times: people choose their order. */
export const placesToSort = (sets: Sets): number[] =>
  sets.flatMap((set, place) => (place && !isTimed(set) ? [place] : []));

/** Moves one of these to where another one of them is. */
export function reordered(sets: Sets, from: number, to: number): Sets {
  const places = placesToSort(sets);
  const moved = places.map((place) => sets[place]!);
  moved.splice(to, 0, ...moved.splice(from, 1));
  return sets.map((set, place) => moved[places.indexOf(place)] ?? set);
}

type SetOnChart = CurveEntry & { readonly place: number };

const STANDARD_COLOUR = 'var(--app-soft)';

/**
 * The sets that a chart of the day shows, each with its place among all. The standard lasts all day; an interval that ends as it
 * starts is a line.
 */
export const curveOf = (sets: Sets): readonly SetOnChart[] =>
  sets.flatMap((set, place): SetOnChart[] => {
    if (!isTimed(set)) return [];
    const isOff = set.Mode === GROUP_MODE.NONE;
    const value = isOff ? 0 : (set.WaveIntensity ?? 0);
    if (!place) return [{ place, at: 0, until: 0, value, moves: isOff ? 'nothing' : 'value', colour: STANDARD_COLOUR }];
    const [at, end] = [minutesOf(set.Start), minutesOf(set.End)];
    return [{ place, at, until: at === end ? (end + 1) % DAY : end, value, moves: isOff ? 'time' : undefined }];
  });

/** The sets after a finger has moved one of them on the chart. */
export function moved(sets: Sets, index: number, entry: CurveEntry): Sets {
  const before = curveOf(sets)[index]!;
  const set = sets[before.place]!;
  const { at, until = 0, value } = entry;
  // Only what has moved: a line is drawn with an end of its own.
  const changed = {
    ...set,
    ...(at !== before.at && { Start: clockText(60 * at) }),
    ...(until !== before.until && { End: clockText(60 * until) }),
    ...(value !== before.value && { WaveIntensity: value }),
  };
  return sortIntervals(sets.with(before.place, changed));
}
