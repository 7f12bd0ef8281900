/**
 * Copies a record with all that it holds. Copies keep their class, so records with operations stay whole; functions
 * are shared.
 */
export function deepClone<T>(value: T): T {
  const copies = new Map<unknown, unknown>();
  const copy = (part: unknown): unknown => {
    if (typeof part !== 'object' || part === null) return part;
    if (copies.has(part)) return copies.get(part);
    if (part instanceof Date) return new Date(part);
    if (part instanceof Uint8Array) return part.slice();
    const clone = Array.isArray(part) ? [] : Object.create(Object.getPrototypeOf(part));
    copies.set(part, clone);
    for (const [key, member] of Object.entries(Object.getOwnPropertyDescriptors(part))) {
      Object.defineProperty(clone, key, 'value' in member ? { ...member, value: copy(member.value) } : member);
    }
    return clone;
  };
  return copy(value) as T;
}
