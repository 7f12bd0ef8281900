import { LIGHT_MIX_TEMPLATES, type LightMixTemplate, OUTPUTS } from './light-mix-templates';
import { PRODUCT_IDS as ids } from './product-ids';

// How a lamp is composed of light sources, and its day: the mixes of their light over the day.

/** One light source of a lamp. */
export interface LightMixSource {
  /** Its number in the list of light sources. */
  readonly LightSourceID: number;
  /** The illumination channel that drives it, counted from 0; -1 for none. Templates of lightbars have the bar's own channels. */
  readonly AssignedIlluminationChannel: number;
  /** At full brightness. Templates tell it for each unit of the lamp's length. */
  readonly MaxBrightnessLumen: number;
  readonly MaxBrightnessWatt: number;
  /** Which of the two it is rated by. */
  readonly BrightnessDefinitionIsWatt: boolean;
}

export interface LightMix {
  readonly Name: string;
  /** Minutes after midnight. */
  readonly Time: number;
  /** From 0 to 1, for all of them. */
  readonly MasterBrightness: number;
  /** Percent. */
  readonly LightSourceBrightnesses: readonly { readonly LightSourceID: number; readonly Brightness: number }[];
}

export interface LightMixProject {
  readonly Name: string;
  readonly Fileversion: number;
  readonly LightSourceEditable: boolean;
  readonly LightSources: readonly LightMixSource[];
  /** In the order of the day. */
  readonly LightMixes: readonly LightMix[];
  readonly PredefinedColors: readonly LightMix[] | null;
}

/** The lamp model of each luminaire and its length. */
const LUMINAIRES: Readonly<Record<number, readonly [model: number, length: number]>> = {
  [ids.PRODUCTID_LIRRA_KQ7_A]: [9, 6],
  [ids.PRODUCTID_LIRRA_KQ7_A_ZE]: [9, 6],
  [ids.PRODUCTID_LIRRA_KQ7_B]: [10, 6],
  [ids.PRODUCTID_LIRRA_KQ7_B_ZE]: [10, 6],
  [ids.PRODUCTID_LIRRA_KQ7_C]: [9, 4],
  [ids.PRODUCTID_LIRRA_KQ7_D]: [10, 4],
  [ids.PRODUCTID_LIRRA_KQ7_E]: [11, 4],
  [ids.PRODUCTID_LIRRA_KQ7_F]: [11, 6],
  [ids.PRODUCTID_LIRRA_KQ7_F_ZE]: [11, 6],
  [ids.PRODUCTID_LIRRA_KQ7_G]: [12, 4],
  [ids.PRODUCTID_LIRRA_KQ7_H]: [12, 6],
  [ids.PRODUCTID_LIRRA_KQ7_H_ZE]: [12, 6],
  [ids.PRODUCTID_LIRRA_KQ8_A]: [18, 6],
  [ids.PRODUCTID_LIRRA_KQ8_B]: [19, 6],
  [ids.PRODUCTID_LIRRA_KQ8_C]: [20, 6],
};

/** What a luminaire itself is composed of, and the day that it was made for. */
export function projectOfLuminaire(productId = 0): LightMixProject | undefined {
  const [model = -1, length = 1] = LUMINAIRES[productId] ?? [];
  const project = getLightMixProject(model);
  return project && { ...project, LightSources: project.LightSources.map((source) => scaled(source, length)) };
}

/** A light source of a lamp with this length. */
export const scaled = <Source extends LightMixSource>(source: Source, length: number): Source => ({
  ...source,
  MaxBrightnessLumen: source.MaxBrightnessLumen * length,
  MaxBrightnessWatt: source.MaxBrightnessWatt * length,
});

type Values = ReadonlyMap<number, readonly number[]>;

/** "1:100 19:1.5": numbers of light sources with what belongs to them. */
const valuesOf = (text: string): Values =>
  new Map(
    text
      .split(/\s+/)
      .filter(Boolean)
      .map((entry) => entry.split(':'))
      .map(([id, values = '']) => [Number(id), values.split(',').map(Number)]),
  );

/** The project of a lamp model, made anew for each caller; nothing for a number without a model. */
export function getLightMixProject(id: number): LightMixProject | undefined {
  const template = LIGHT_MIX_TEMPLATES[id];
  if (!template) return undefined;
  const { kind, kelvins, colours } = template;
  const LightSources = sourcesOf(template);
  const mix = (kelvin: string, Time: number, MasterBrightness: number, brightnessOf: (id: number) => number) => ({
    Name: `${kelvin} K`,
    Time,
    MasterBrightness,
    LightSourceBrightnesses: LightSources.map(({ LightSourceID }) => ({
      LightSourceID,
      Brightness: Math.round(10 * brightnessOf(LightSourceID)) / 10,
    })),
  });
  return {
    Name: `${kind} ${kelvins.split(' ').at(-1)} K`,
    Fileversion: 103,
    // Those of a luminaire are built in.
    LightSourceEditable: !kind.includes('KQ'),
    LightSources,
    LightMixes: dayOf(template, mix),
    PredefinedColors:
      colours?.kelvins
        .split(' ')
        .map((kelvin, i, all) =>
          mix(kelvin, colours.time, 1, levelsOf(template, (i + 1) / all.length, colours.mixes?.[i])),
        ) ?? null,
  };
}

function sourcesOf({ sources, outputs = OUTPUTS }: LightMixTemplate): LightMixSource[] {
  const known = valuesOf(outputs);
  return sources.split(' ').map((source) => {
    const [LightSourceID = 0, AssignedIlluminationChannel = 0] = source.split(/[>*]/).map(Number);
    const [MaxBrightnessWatt = 0, MaxBrightnessLumen = 0] = known.get(LightSourceID) ?? [];
    const BrightnessDefinitionIsWatt = source.endsWith('*');
    return {
      LightSourceID,
      AssignedIlluminationChannel,
      MaxBrightnessLumen,
      MaxBrightnessWatt,
      BrightnessDefinitionIsWatt,
    };
  });
}

function dayOf<Mix extends LightMix>(
  template: LightMixTemplate,
  mix: (kelvin: string, time: number, master: number, brightnessOf: (id: number) => number) => Mix,
): Mix[] {
  const [kelvins, hours, masters] = [template.kelvins, template.hours, template.masters].map((text) => text.split(' '));
  const mixAt = (i: number, hour: number) => {
    const ramp = i > 0 ? template.ramps?.[i - 1] : undefined;
    return mix(kelvins![i]!, 60 * hour, Number(masters![i]), levelsOf(template, i / (hours!.length - 1), ramp));
  };
  const morning = hours!.map((hour, i) => mixAt(i, Number(hour)));
  const evening = hours!.map((hour, i) => mixAt(i, 2 * template.middle - Number(hour))).reverse();
  return [...morning, ...evening];
}

/** How bright a light source is on the way from night to noon, unless that is told. */
function levelsOf({ night, noon = '' }: LightMixTemplate, way: number, told?: string): (id: number) => number {
  const [dark, bright, fixed] = [valuesOf(night), valuesOf(noon), told === undefined ? undefined : valuesOf(told)];
  return (id) => {
    if (fixed) return fixed.get(id)?.[0] ?? 0;
    const [from = 0, to = 100] = [dark.get(id)?.[0], bright.get(id)?.[0]];
    return from + (to - from) * way;
  };
}
