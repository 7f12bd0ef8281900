import { changedFields, isEqual } from './changed-fields';

export type List = readonly object[];

/** A list whose entries people edit one by one. What has a number of its own in the device is also saved by itself. */
export const isList = (value: unknown): value is List =>
  Array.isArray(value) && typeof value[0] === 'object' && !('resourceIndex' in value[0]);

/**
 * Brings together what two people have made of a list: of an entry that both have changed, the own fields count. Nothing when one has
 * removed or replaced what the other has changed. New entries may stand out of order.
 */
export function mergedList(read: List, theirs: List, own: List): List | undefined {
  const [before, there, here] = [read, theirs, own].map((list) => placesOf(read, list));
  const merged = before!.map((was, i) => {
    const [their, mine] = [there![i], here![i]];
    if (isEqual(mine, was)) return their ?? [];
    if (isEqual(their, was)) return mine ?? [];
    if (!their || !mine || isEqual(their, mine)) return their && mine;
    if (!was?.length) return [...their, ...mine];
    return their.length && mine.length ? [{ ...their[0], ...changedFields(was[0]!, mine[0]!) }] : undefined;
  });
  return merged.every((part) => part !== undefined) ? merged.flat() : undefined;
}

/**
 * What stands before each entry of a list by now, and what in its place; and at the end, what stands behind them all. Nothing in place of
 * those that others have replaced, nobody knows which by which.
 */
function placesOf(read: List, now: List): (List | undefined)[] {
  const places = Array.from({ length: 2 * read.length + 1 }, (): List | undefined => []);
  let [first, from] = [0, 0];
  for (let i = 0; i <= read.length; i++) {
    const to = i < read.length ? now.findIndex((entry, at) => at >= from && isEqual(entry, read[i])) : now.length;
    if (to < 0) continue;
    const others = now.slice(from, to);
    // As many as before have only changed.
    const haveChanged = others.length === i - first;
    if (!haveChanged) places[2 * first] = others;
    if (others.length)
      for (let k = first; k < i; k++) places[2 * k + 1] = haveChanged ? [others[k - first]!] : undefined;
    if (i < read.length) places[2 * i + 1] = [now[to]!];
    [first, from] = [i + 1, to + 1];
  }
  return places;
}
