import type { Group } from '@features/illumination/multichannel.provider';

/** A time of the day that the channels of a group share, and how bright each of them is then. */
export interface GroupPoint {
  /** Minutes after midnight. */
  readonly time: number;
  /** Percent, in the order of the channels. */
  readonly levels: readonly number[];
}

const DAY = 24 * 60;

export const pointsOf = (members: Group): readonly GroupPoint[] =>
  (members[0]?.IlluminationTimes ?? []).map(({ time }, place) => ({
    time,
    levels: members.map(({ IlluminationTimes }) => IlluminationTimes[place]?.brightness ?? 0),
  }));

export function withPoints(members: Group, points: readonly GroupPoint[]): Group {
  const sorted = points.toSorted((one, other) => one.time - other.time);
  return members.map((channel, member) => ({
    ...channel,
    IlluminationTimes: sorted.map(({ time, levels }) => ({ time, brightness: levels[member] ?? 0 })),
  }));
}

/** Two of them stand at the same time. */
export const hasOverlap = (points: readonly GroupPoint[]): boolean =>
  new Set(points.map(({ time }) => time)).size < points.length;

/** The day so many minutes later, or earlier; what passes midnight comes around. */
export const shifted = (points: readonly GroupPoint[], minutes: number): readonly GroupPoint[] =>
  points.map((point) => ({ ...point, time: (point.time + minutes + DAY) % DAY }));

export const average = ({ levels }: GroupPoint): number =>
  levels.reduce((sum, level) => sum + level, 0) / Math.max(levels.length, 1);

/** Of what is known at some points the nearest in time, also across midnight. */
export function nearest<T>(points: readonly GroupPoint[], values: readonly (T | null)[], place: number): T | undefined {
  const distance = (other: number) => {
    const minutes = Math.abs(points[place]!.time - points[other]!.time);
    return Math.min(minutes, DAY - minutes);
  };
  const [known] = [...points.keys()]
    .filter((other) => values[other] !== null)
    .sort((one, other) => distance(one) - distance(other));
  return known === undefined ? undefined : values[known]!;
}
