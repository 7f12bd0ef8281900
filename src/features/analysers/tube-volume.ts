/** The tube through which an analyser draws its water sample. */
export interface Tube {
  /** Inner diameter in mm. */
  diameter: number | null;
  /** cm. */
  length: number | null;
  /** A filter in the tube holds water too. */
  addFilter: boolean;
}

/** mL in the filter that the maker sells with the tube. */
const FILTER = 7;

/** mL, whole. */
export function volumeOf({ diameter, length, addFilter }: Tube): number {
  const radius = (diameter ?? 0) / 2;
  return Math.round((radius ** 2 * Math.PI * (length ?? 0)) / 100) + (addFilter ? FILTER : 0);
}
