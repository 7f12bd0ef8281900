const equal = (a: unknown, b: unknown): boolean => JSON.stringify(a) === JSON.stringify(b);

/** The fields of the copy that differ from the record as read. */
export function changedFields<T extends object>(stored: T, copy: T): Partial<T> {
  const keys = (Object.keys(copy) as (keyof T)[]).filter((key) => !equal(copy[key], stored[key]));
  return Object.fromEntries(keys.map((key) => [key, copy[key]])) as Partial<T>;
}
