const equal = (a: unknown, b: unknown): boolean => JSON.stringify(a) === JSON.stringify(b);

/** The fields of the copy that differ from the record as read. One changed field of a group brings in the others. */
export function changedFields<T extends object>(stored: T, copy: T, groups: (keyof T)[][] = []): Partial<T> {
  const differs = (key: keyof T) => !equal(copy[key], stored[key]);
  const keys = (Object.keys(copy) as (keyof T)[]).filter(
    (key) => differs(key) || groups.some((group) => group.includes(key) && group.some(differs)),
  );
  return Object.fromEntries(keys.map((key) => [key, copy[key]])) as Partial<T>;
}
