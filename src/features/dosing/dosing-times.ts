import type { DosingTime } from './dosing-pump-model';

const DAY = 24 * 60;

/** In the order of the day, each time once: of several the first one counts. */
function sorted(times: readonly DosingTime[]): DosingTime[] {
  const inOrder = times.toSorted((one, other) => one.start - other.start);
  return inOrder.filter(({ start }, i) => start !== inOrder[i - 1]?.start);
}

/** The device keeps empty entries too. */
export const listed = (times: readonly DosingTime[]): DosingTime[] =>
  sorted(times.filter(({ start, rate }) => rate !== 0 && start < DAY));

/**
 * The list after an entry has taken the place of another one. Without one of them it is added, or deleted. Nothing when another dose
 * has its time: the pump would give only one of them.
 */
export function replaceTime(
  times: readonly DosingTime[],
  old?: DosingTime,
  entry?: DosingTime,
): readonly DosingTime[] | undefined {
  const place = old ? times.indexOf(old) : times.length;
  // The pump has been read anew meanwhile.
  if (place < 0) return times;
  if (times.some(({ start }, i) => i !== place && start === entry?.start)) return undefined;
  return sorted(times.toSpliced(place, old ? 1 : 0, ...(entry ? [entry] : [])));
}
