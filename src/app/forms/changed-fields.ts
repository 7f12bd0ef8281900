export const isEqual = (a: unknown, b: unknown): boolean => JSON.stringify(a) === JSON.stringify(b);

/** The fields of the copy that differ from the record as read. */
export function changedFields<T extends object>(stored: T, copy: T): Partial<T> {
  const keys = (Object.keys(copy) as (keyof T)[]).filter((key) => !isEqual(copy[key], stored[key]));
  return Object.fromEntries(keys.map((key) => [key, copy[key]])) as Partial<T>;
}

/** The entries of a list up to the first one that has changed. */
export function unchangedBeginning<T>(stored: readonly T[], copy: readonly T[]): readonly T[] {
  const firstChanged = stored.findIndex((entry, i) => !isEqual(entry, copy[i]));
  return firstChanged < 0 ? stored : stored.slice(0, firstChanged);
}
