import { type ApiLightsource, kelvinOf, type Light, lightOf, type LightPart } from '@core/model/light-spectrum';
import { RGBColor } from '@core/model/rgb-color';
import { lightOfSource } from '@features/illumination/light-sources.provider';
import type { Group, IlluminationChannelPara } from '@features/illumination/multichannel.provider';
import { type GroupPoint, nearest } from './group-day';

/** What a channel's lamp sends out at full brightness. */
export interface Lamp {
  readonly light: Light;
  readonly watts: number;
}

/** The lamps of a group; nothing as long as the light of one of them isn't known, or there is none. */
export function lampsOf(members: Group, sources: readonly ApiLightsource[]): readonly Lamp[] | undefined {
  const lamps = members.map((channel) => lampOf(channel, sources));
  const isKnown = lamps.every((lamp) => lamp !== undefined) && lamps.some(({ watts }) => watts > 0);
  return isKnown ? (lamps as Lamp[]) : undefined;
}

function lampOf(channel: IlluminationChannelPara, sources: readonly ApiLightsource[]): Lamp | undefined {
  const { LightSourceID, RadiationPower: power, RadiationIsmWperW: isWatts } = channel;
  const source = sources.find(({ ID }) => ID === LightSourceID);
  if (!source) return power ? undefined : { light: lightOf([]), watts: 0 };
  const light = lightOfSource(source);
  return { light, watts: (power ?? 0) * (isWatts ? 1 : light.wattsPerLumen) };
}

export const mixOf = (lamps: readonly Lamp[], levels: readonly (number | null)[]): readonly LightPart[] =>
  lamps.map((lamp, i) => ({ ...lamp, brightness: levels[i] ?? 0 }));

/** In which colour people see the mix at each point. A dark one has none: there the day has that of the nearest light. */
export function coloursOf(points: readonly GroupPoint[], lamps: readonly Lamp[]): readonly (string | undefined)[] {
  const colours = points.map(({ levels }) => {
    const kelvin = kelvinOf(mixOf(lamps, levels));
    return kelvin === null ? null : RGBColor.calcRGBFromCCT(kelvin).toHex();
  });
  return colours.map((colour, place) => colour ?? nearest(points, colours, place));
}

/** How far 1 on the slider for the colour temperature moves the brightness of light that is 1 nm from the middle. */
const SHIFT = 1 / 20_000;
/** Nanometres. */
const MIDDLE = 555;

/** Makes a mix bluer, or redder for a negative number. None of its channels gets brighter than full. */
export function withShiftedColour(
  lamps: readonly Lamp[],
  levels: readonly (number | null)[],
  shift: number,
): readonly number[] {
  const moved = levels.map((level, i) => {
    const [power, moment] = lamps[i]!.light.sums;
    const wavelength = power ? moment / power : MIDDLE;
    return Math.max(0, (level ?? 0) * (1 + (MIDDLE - wavelength) * shift * SHIFT));
  });
  const scale = Math.min(1, 100 / Math.max(...moved));
  return moved.map((level) => Math.round(level * scale));
}
