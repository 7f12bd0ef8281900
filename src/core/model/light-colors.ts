import { LIGHTCOLORS as L, luminaireModel, type OfModel } from './luminaires';

interface Light {
  /** The end of the key of its name. */
  readonly name: string;
  readonly color: string;
}

/** How people call the light of a luminaire's channel, and how they see it. */
const LIGHTS: Readonly<Record<number, Light>> = {
  [L.LIGHTCOLOR_BLUE]: { name: 'COLOR10', color: '#206eea' },
  [L.LIGHTCOLOR_ROYALBLUE]: { name: 'COLOR7', color: '#0625a0' },
  [L.LIGHTCOLOR_COOLWHITE]: { name: 'COLOR5', color: '#f2fbfc' },
  [L.LIGHTCOLOR_RED]: { name: 'COLOR_RED', color: '#ff2911' },
  [L.LIGHTCOLOR_TRUEGREEN]: { name: 'COLOR_TRUEGREEN', color: '#00ce4b' },
  [L.LIGHTCOLOR_HYPERRED]: { name: 'COLOR17', color: '#ce1400' },
  [L.LIGHTCOLOR_YELLOW]: { name: 'COLOR_YELLOW', color: '#f2d815' },
  [L.LIGHTCOLOR_NATURALWHITE]: { name: 'COLOR4', color: '#fafaf0' },
  [L.LIGHTCOLOR_HYPERVIOLET]: { name: 'COLOR8', color: '#5306a0' },
  [L.LIGHTCOLOR_COLDWHITE]: { name: 'COLOR6', color: '#f2fbff' },
  [L.LIGHTCOLOR_BLUEWHITE]: { name: 'COLOR_BLUEWHITE', color: '#2186d3' },
  [L.LIGHTCOLOR_UVA385NM]: { name: 'COLOR_UVA385NM', color: '#7406a0' },
  [L.LIGHTCOLOR_UVA405NM]: { name: 'COLOR_UVA405NM', color: '#8c06b4' },
  [L.LIGHTCOLOR_DEEPBLUE]: { name: 'COLOR9', color: '#0311b4' },
  [L.LIGHTCOLOR_DAYLIGHTWHITE]: { name: 'COLOR3', color: '#fafaf0' },
  [L.LIGHTCOLOR_INDIGO]: { name: 'COLOR11', color: '#3c00aa' },
  [L.LIGHTCOLOR_LIGHTBLUE]: { name: 'COLOR10', color: '#206eea' },
  [L.LIGHTCOLOR_CYAN]: { name: 'COLOR_CYAN', color: '#00cdc8' },
  [L.LIGHTCOLOR_MOONLIGHT]: { name: 'COLOR_MOONLIGHT', color: '#2186d3' },
};

/** By the colour codes of light sources. Those up to 17 are also the colour channels of a lightbar. */
const COLOR_CODES: Readonly<Record<number, string>> = {
  ...Object.fromEntries(Array.from({ length: 18 }, (_, code) => [code, `COLOR${code}`])),
  20: 'COLOR_TRUEGREEN',
  21: 'COLOR_YELLOW',
  22: 'COLOR_RED',
  23: 'COLOR_CYAN',
  24: 'COLOR_BLUEWHITE',
  25: 'COLOR_WARMWHITE',
  26: 'COLOR_UVA385NM',
  27: 'COLOR_UVA405NM',
  28: 'COLOR_MOONLIGHT',
};

/** One of the `LIGHTCOLORS`: what a channel of a luminaire, counted from 0, shines in. */
export const getLightColorForChannel = (device: OfModel, channel: number): number | undefined =>
  luminaireModel(device)?.ColorMixture[channel];

const lightOf = (device: OfModel, channel: number): Light | undefined =>
  LIGHTS[getLightColorForChannel(device, channel) ?? L.LIGHTCOLOR_NONE];

/** The key of the name of a luminaire's channel, or an empty text. */
export const getColorNameForChannel = (device: OfModel, channel: number): string =>
  keyOf(lightOf(device, channel)?.name);

/** The colour in which a luminaire's channel is drawn, as "#rrggbb". */
export const getColorForChannel = (device: OfModel, channel: number): string =>
  lightOf(device, channel)?.color ?? '#ff0000';

/** The key of the name of the light that is drawn in this colour, or an empty text. */
export const getNameOfColor = (color: string): string =>
  keyOf(Object.values(LIGHTS).find((light) => light.color === color)?.name);

export const isMoonlightChannel = (device: OfModel, channel: number): boolean =>
  getLightColorForChannel(device, channel) === L.LIGHTCOLOR_MOONLIGHT;

/** The key of the name of a light source's colour, or an empty text. */
export const getLightbarColorNameKeyFromColorCode = (colorCode: number): string => keyOf(COLOR_CODES[colorCode]);

const keyOf = (name?: string): string => (name === undefined ? '' : `MAINTENANCE.LIRRA_COLORS.${name}`);
