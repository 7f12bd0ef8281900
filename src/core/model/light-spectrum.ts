import { RGBColor } from './rgb-color';

// What people see of LEDs: each light source sends its power out over many wavelengths. A mix is the sum of its sources, so that
// everything that is told of it comes from a few sums, made once for each source.

/** A wavelength in nm, and how strong the light is there compared with the other points of its spectrum. */
export interface XYValuePair {
  readonly x: number;
  readonly y: number;
}

/** A kind of LEDs, as the cloud lists it. */
export interface ApiLightsource {
  /** Channels and lamp models name it by this number. */
  readonly ID: number;
  readonly name: string;
  /** Of its colour, whose name `getLightbarColorNameKeyFromColorCode` knows. */
  readonly ColorCode: number;
  readonly spectrum: readonly XYValuePair[];
}

/** Nanometres. Nobody sees what lies beyond them. */
export const VISIBLE = { from: 360, to: 720 } as const;
const STEP = 0.5;
const PLACES = (VISIBLE.to - VISIBLE.from) / STEP + 1;

/** Sums over the visible wavelengths, of each watt: of its power, of that times the wavelength, and of what the eye makes of it. */
type Sums = readonly [power: number, moment: number, X: number, Y: number, Z: number];

/** A light source, prepared to be mixed with others. */
export interface Light {
  readonly sums: Sums;
  /** The power of each watt at every half nanometre. */
  readonly curve: readonly number[];
  /** None where nobody sees it. */
  readonly wattsPerLumen: number;
  /** Its typical colour, as "#rrggbb". */
  readonly colour: string;
}

/** A light source in a mix. */
export interface LightPart {
  readonly light: Light;
  /** At full brightness. */
  readonly watts: number;
  /** Percent. */
  readonly brightness: number;
}

/** The standard observer of 10° (CIE 1964) in millionths, every 5 nm from 380 on. */
const OBSERVER = table(`160,17,705 662,72,2928 2362,253,10482 7242,769,32344 19110,2004,86011 43400,4509,197120
  84736,8756,389366 140638,14456,656760 204492,21391,972542 264737,29497,1282500 314679,38676,1553480 357719,49602,1798500
  383734,62077,1967280 386726,74704,2027300 370702,89456,1994800 342957,106256,1900700 302273,128201,1745370
  254085,152761,1554900 195618,185190,1317560 132349,219940,1030200 80507,253589,772125 41072,297665,570060
  16172,339133,415254 5132,395379,302356 3816,460777,218502 15444,531360,159249 37465,606741,112044 71358,685660,82248
  117749,761757,60709 172953,823330,43050 236491,875211,30451 304213,923810,20584 376772,961988,13676 451584,982200,7918
  529826,991761,3988 616053,999110,1091 705224,997340 793832,982380 878655,955552 951162,915175 1014160,868934
  1074300,825623 1118520,777405 1134300,720353 1123990,658341 1089100,593878 1030480,527963 950740,461834 856297,398057
  754930,339554 647467,283493 535110,228254 431567,179828 343690,140211 268329,107633 204300,81187 152568,60281
  112210,44096 81261,31800 57930,22602 40851,15905 28623,11130 19941,7749 13842,5375 9577,3718 6605,2565 4553,1768
  3145,1222 2175,846 1506,586 1045,407 727,284 508,199 356,140 251,98 178,70 126,50 90,36 65,25 46,18 33,13`);

/** How bright the eye sees each wavelength by day, every 10 nm from 380 on. */
const LUMINOSITY =
  table(`0 .0001 .0004 .0012 .004 .0116 .023 .038 .06 .091 .139 .208 .323 .503 .71 .862 .954 .995 .995 .952 .87
  .757 .631 .503 .381 .265 .175 .107 .061 .032 .017 .0082 .0041 .0021 .00105 .00052 .00025 .00012 .00006 .00003 .000015`);
const LUMENS_PER_WATT = 683;

/** Robertson's lines: all light on one of them has the same temperature. The first is that of endless heat. */
const LINES =
  table(`.18006,.26352,-.24341 .18066,.26589,-.25479 .18133,.26846,-.26876 .18208,.27119,-.28539 .18293,.27407,-.3047
  .18388,.27709,-.32675 .18494,.28021,-.35156 .18611,.28342,-.37915 .1874,.28668,-.40955 .1888,.28997,-.44278
  .19032,.29326,-.47888 .19462,.30141,-.58204 .19962,.30921,-.70471 .20525,.31647,-.84901 .21142,.32312,-1.0182
  .21807,.32909,-1.2168 .22511,.33439,-1.4512 .23247,.33904,-1.7298 .2401,.34308,-2.0637 .24792,.34655,-2.4681
  .25591,.34951,-2.9641 .264,.352,-3.5814 .27218,.35407,-4.3633 .28039,.35577,-5.3762 .28863,.35714,-6.7262
  .29685,.35823,-8.5955 .30505,.35907,-11.324 .3132,.35968,-15.628 .32129,.36011,-23.325 .32931,.36038,-40.77
  .33724,.36051,-116.45`).map(([u = 0, v = 0, slope = 0], line) => ({
    u,
    v,
    slope,
    /** 1/K. */
    coldness: (line < 10 ? 10 * line : 25 * line - 150) / 1e6,
  }));

function table(text: string): readonly (readonly number[])[] {
  return text.split(/\s+/).map((row) => row.split(',').map(Number));
}

/** Between two rows of a table that begins at 380 nm; nothing beyond its ends. */
function valueAt(rows: readonly (readonly number[])[], distance: number, wavelength: number, column = 0): number {
  const place = (wavelength - 380) / distance;
  const [before, after] = [rows[Math.floor(place)], rows[Math.ceil(place)]];
  if (!before || !after) return 0;
  const [from = 0, to = 0] = [before[column], after[column]];
  return from + (to - from) * (place - Math.floor(place));
}

/** What counts of each half nanometre of light, from the first visible one to 780 nm. */
interface Weights {
  readonly luminosity: number;
  readonly sums: Sums;
  /** Red, green and blue. */
  readonly colour: readonly number[];
}

let weights: readonly Weights[] | undefined;

/** Made with the first light source. */
const weightsOf = (): readonly Weights[] =>
  (weights ??= Array.from({ length: (780 - VISIBLE.from) / STEP + 1 }, (_, i) => {
    const at = VISIBLE.from + i * STEP;
    const luminosity = valueAt(LUMINOSITY, 10, at);
    const [X, Y, Z] = [0, 1, 2].map((column) => valueAt(OBSERVER, 5, at, column)) as [number, number, number];
    const { Red, Green, Blue } = calcRGBFromWavelength(at);
    return {
      luminosity,
      sums: [1, at, X, Y, Z],
      colour: [Red, Green, Blue].map((channel) => channel * (1 - luminosity / 2)),
    };
  }));

/** Prepares a light source by its spectrum, whose points are in the order of their wavelengths. */
export function lightOf(spectrum: readonly XYValuePair[]): Light {
  const from = Math.floor(Math.min(spectrum[0]?.x ?? VISIBLE.from, VISIBLE.from));
  const to = Math.max(spectrum.at(-1)?.x ?? VISIBLE.to, VISIBLE.to);
  const [sums, colour, curve] = [[0, 0, 0, 0, 0], [0, 0, 0], [] as number[]];
  let [whole, seen, luminous, next] = [0, 0, 0, 0];
  for (let at = from; at <= to; at += STEP) {
    while (next < spectrum.length && spectrum[next]!.x < at) next++;
    const power = between(spectrum[next - 1], spectrum[next], at);
    whole += power;
    const weights = weightsOf()[(at - VISIBLE.from) / STEP];
    if (!weights) continue;
    if (weights.luminosity) seen += power;
    luminous += power * weights.luminosity;
    weights.colour.forEach((weight, i) => (colour[i]! += power * weight));
    if (at > VISIBLE.to) continue;
    curve.push(power);
    weights.sums.forEach((weight, i) => (sums[i]! += power * weight));
  }
  const share = (value: number) => (whole ? value / whole : 0);
  const strongest = Math.max(...colour) || 1;
  return {
    sums: sums.map(share) as unknown as Sums,
    curve: curve.map(share),
    wattsPerLumen: luminous ? seen / (LUMENS_PER_WATT * luminous) : 0,
    colour: new RGBColor(colour.map((channel) => (255 * channel) / strongest)).toHex(),
  };
}

/** Beyond its ends a spectrum goes on as it ends. */
function between(before: XYValuePair | undefined, after: XYValuePair | undefined, at: number): number {
  if (!before || !after) return Math.max(0, (before ?? after)?.y ?? 0);
  return Math.max(0, before.y + ((after.y - before.y) * (at - before.x)) / (after.x - before.x));
}

/** The colour temperature of a mix in K; null for darkness, which has none. */
export function kelvinOf(parts: readonly LightPart[]): number | null {
  const sum = (i: keyof Sums & number) =>
    parts.reduce((sum, { light, watts, brightness }) => sum + light.sums[i]! * watts * brightness, 0);
  const [X, Y, Z] = [sum(2), sum(3), sum(4)];
  const all = X + Y + Z;
  if (!all) return null;
  const scale = (-2 * X + 12 * Y) / all + 3;
  const kelvin = temperatureAt((4 * X) / all / scale, (6 * Y) / all / scale);
  // Coloured light has no temperature in the strict sense: there its middle wavelength decides.
  const middle = sum(1) / sum(0);
  const shown = kelvin > 2000 && kelvin < 9000 ? kelvin + 300 : 0.7517 * middle ** 2 - 936.28 * middle + 292676;
  return 10 * Math.trunc((shown + 5) / 10);
}

/** By the two lines between which the colour lies; 0 when there are none. */
function temperatureAt(u: number, v: number): number {
  const distances = LINES.map((line) => v - line.v - line.slope * (u - line.u));
  const i = distances.findIndex((distance, i) => i > 0 && distance < 0 !== distances[i - 1]! < 0);
  if (i < 0) return 0;
  const [before, after] = [i - 1, i].map((i) => distances[i]! / Math.hypot(1, LINES[i]!.slope)) as [number, number];
  const [from, to] = [LINES[i - 1]!.coldness, LINES[i]!.coldness];
  return 1 / (from + (before / (before - after)) * (to - from));
}

/** Smooths a curve: what is left of each half nanometre at those around it, after 25 passes over its neighbours. */
const SMOOTHING = Array.from({ length: 25 }).reduce<readonly number[]>(
  (weights) =>
    Array.from({ length: weights.length + 6 }, (_, i) =>
      [1, 2, 4, 8, 4, 2, 1].reduce((sum, weight, k) => sum + (weight / 22) * (weights[i - k] ?? 0), 0),
    ),
  [1],
);
const REACH = (SMOOTHING.length - 1) / 2;
/** A point every 2 nm. */
const DRAWN = 4;

/** The spectrum of a mix as a chart draws it: from the first to the last visible wavelength, the strongest at 1. */
export function spectrumOf(parts: readonly LightPart[]): readonly number[] {
  const curve = new Float64Array(PLACES);
  for (const { light, watts, brightness } of parts)
    if (watts * brightness) light.curve.forEach((power, i) => (curve[i]! += power * watts * brightness));
  const drawn = Array.from({ length: (PLACES - 1) / DRAWN + 1 }, (_, point) => {
    let [sum, weights] = [0, 0];
    SMOOTHING.forEach((weight, k) => {
      const power = curve[point * DRAWN + k - REACH];
      if (power === undefined) return;
      sum += power * weight;
      weights += weight;
    });
    return sum / weights;
  });
  const highest = Math.max(...drawn) || 1;
  return drawn.map((power) => power / highest);
}

/** In which colour people see a wavelength; transparent where they see nothing. */
export function calcRGBFromWavelength(wavelength: number): RGBColor {
  if (wavelength < 380 || wavelength > 780) return new RGBColor();
  // Each colour grows or fades between two wavelengths.
  const rise = (from: number, to: number) => Math.min(Math.max((wavelength - from) / (to - from), 0), 1);
  const red = wavelength < 440 ? 1 - rise(380, 440) : rise(510, 580);
  const green = rise(440, 490) * (1 - rise(580, 645));
  const blue = 1 - rise(490, 510);
  const strength = 0.3 + 0.7 * Math.min(rise(380, 420), 1 - rise(700, 780));
  return new RGBColor([red, green, blue].map((channel) => 255 * strength * channel));
}
