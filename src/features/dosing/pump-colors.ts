import { RGBColor } from '@core/model/rgb-color';

const BASES = ['#1b88ce', '#87ceeb', '#4682b4', '#000080'];
/** Percent: from one shade to the next, and how light or dark a colour may become. */
const [STEP, LIMIT] = [15, 75];

/** Of each base colour first the lighter shades, then the darker ones. */
const SHADES = BASES.flatMap((base) => {
  const [light, dark] = [new RGBColor(base), new RGBColor(base)];
  const shades = [base];
  while (light.lighten(STEP, LIMIT)) shades.push(light.toHex());
  while (dark.darken(STEP, LIMIT)) shades.push(dark.toHex());
  return shades;
});

/** The colours in which charts show so many pumps. After the last one they begin anew. */
export const getPumpColors = (count: number): string[] =>
  Array.from({ length: Math.max(1, count) }, (_, pump) => SHADES[pump % SHADES.length]!);
