import { CTOUCH_SENSORCOUNT } from './touch-key-codes';

/** How far the value of a key has fallen below the one that it began with, which shows how well it feels a finger. */
export interface KeyDrop {
  readonly base: number | null;
  readonly now: number | null;
  readonly smallest: number;
  readonly largest: number;
}

type Values = readonly (number | null)[];

/** Begins with the values as they are: each is the base of its key. */
export const newDrops = (values: Values): readonly KeyDrop[] =>
  values.map((base) => ({ base, now: base === null ? null : 0, smallest: 0, largest: 0 }));

/** The drops at the next values. They begin anew until all keys have told one. */
export function nextDrops(before: readonly KeyDrop[], values: Values): readonly KeyDrop[] {
  const hasBases = before.length === CTOUCH_SENSORCOUNT && before.every(({ base }) => base !== null);
  if (!hasBases) return newDrops(values);
  return before.map(({ base, smallest, largest }, key) => {
    const value = values[key] ?? null;
    const now = value === null ? null : base! - value;
    return { base, now, smallest: Math.min(smallest, now ?? 0), largest: Math.max(largest, now ?? 0) };
  });
}
