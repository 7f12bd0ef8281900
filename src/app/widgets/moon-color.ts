import { RGBColor } from '@core/model/rgb-color';
import type { Pixel } from './finger';

/** How much there is of the three LED colours of moonlight: light blue, royal blue and white. */
export type Mix = readonly [lightBlue: number, royalBlue: number, white: number];

/** Where a device's word holds 5 bits for each of them. */
const BITS = [5, 10, 0] as const;
const MOST = 31;

export const mixOfWord = (word: number): Mix => each((i) => ((word >> BITS[i]) & MOST) / MOST);

export const wordOfMix = (mix: Mix): number =>
  each((i) => Math.round(MOST * mix[i]) << BITS[i]).reduce((word, bits) => word | bits);

/** Parts of the whole; of darkness a third each. */
export const shares = (mix: Mix): Mix => {
  const whole = mix[0] + mix[1] + mix[2];
  return each((i) => (whole ? mix[i] / whole : 1 / 3));
};

/** Makes one of them another part of the whole, and leaves the two others in their proportion. */
export const withShare = (mix: Mix, color: number, share: number): Mix => {
  const before = shares(mix);
  const others = 1 - before[color]!;
  return brightest(each((i) => (i === color ? share : (1 - share) * (others ? before[i] / others : 1 / 2))));
};

/** The strongest colour shines at its full power. */
const brightest = (mix: Mix): Mix => each((i) => mix[i] / Math.max(...mix));

/** The colour that people see. */
export function mixedColor(mix: Mix, colors: readonly RGBColor[]): string {
  const channel = (name: 'Red' | 'Green' | 'Blue') =>
    shares(mix).reduce((sum, share, i) => sum + share * colors[i]![name], 0);
  return new RGBColor([channel('Red'), channel('Green'), channel('Blue')]).toHex();
}

const SIDE = 0.82;
const HEIGHT = SIDE * Math.sqrt(3 / 4);

/** The corners of the triangle in which the colours mix, in a square with sides of 1. */
export const CORNERS: readonly Pixel[] = [
  { x: 0.5, y: (1 - HEIGHT) / 2 },
  { x: (1 - SIDE) / 2, y: (1 + HEIGHT) / 2 },
  { x: (1 + SIDE) / 2, y: (1 + HEIGHT) / 2 },
];

export function placeOfMix(mix: Mix): Pixel {
  const at = (direction: 'x' | 'y') => shares(mix).reduce((sum, share, i) => sum + share * CORNERS[i]![direction], 0);
  return { x: at('x'), y: at('y') };
}

/** From outside the triangle it is the mix at its edge. */
export function mixAtPlace({ x, y }: Pixel): Mix {
  const left = CORNERS[1]!;
  const lightBlue = (left.y - y) / HEIGHT;
  const white = (x - left.x) / SIDE - lightBlue / 2;
  const inside = [lightBlue, 1 - lightBlue - white, white].map((share) => Math.max(0, share));
  return brightest(each((i) => inside[i]!));
}

const each = (part: (color: 0 | 1 | 2) => number): Mix => [part(0), part(1), part(2)];
