/** A unit in which a number is shown: shown = stored * factor + offset. */
export interface Unit {
  text: string;
  /** Decimals shown, and rounded to when the user leaves the row; without them the number stays as typed. */
  decimals?: number;
  factor?: number;
  offset?: number;
  /** Shown are whole numbers, as the device itself shows them: without what would follow the point. */
  down?: boolean;
  /** The record holds whole numbers, also of what is typed in this unit. */
  whole?: boolean;
  /** There 0 stands for "off", so that what is typed above it is at least 1. */
  zeroIsOff?: boolean;
}

export const asUnit = (unit: string | Unit): Unit => (typeof unit === 'string' ? { text: unit } : unit);

export function toShown(stored: number, { factor = 1, offset = 0, down }: Unit): number {
  const shown = tidy(stored * factor + offset);
  return down ? Math.floor(shown) : shown;
}
export function toStored(shown: number, { factor = 1, offset = 0, whole, zeroIsOff }: Unit): number {
  const stored = tidy((shown - offset) / factor);
  if (!whole) return stored;
  return Math.round(stored) || (zeroIsOff && stored > 0 ? 1 : 0);
}

/** Drops what binary fractions leave behind: (33.8 - 32) / 1.8 is not quite 1, which a lower limit of 1 would refuse. */
export const tidy = (value: number): number => Number(value.toFixed(6));

/** A shown number as plain text, with a point. */
export function decimalText(shown: number, { decimals }: Unit): string {
  if (decimals === undefined) return `${shown}`;
  return (Math.round(tidy(shown * 10 ** decimals)) / 10 ** decimals).toFixed(decimals);
}

/** A limit as it is shown: rounded to the inside, so that the number which people read there is accepted. */
export function shownLimit(
  stored: number | undefined,
  unit: Unit,
  round: (value: number) => number,
): number | undefined {
  if (stored === undefined) return undefined;
  const scale = 10 ** (unit.decimals ?? 6);
  return round(tidy(toShown(stored, unit) * scale)) / scale;
}
