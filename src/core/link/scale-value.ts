/** A value as it travels: multiplied by 10 to the power of the precision, halves rounded away from zero. */
export function scaleValue(value: number, precision: number): number {
  const scaled = value * 10 ** precision;
  return Math.trunc(scaled + (scaled >= 0 ? 0.5 : -0.5));
}

export function unscaleValue(value: number, precision: number): number {
  return value / 10 ** precision;
}
