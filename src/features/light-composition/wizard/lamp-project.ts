import { getLightMixProject, type LightMixProject, type LightMixSource, scaled } from '@core/model/light-mix-project';
import { joined, UNKNOWN_LIGHT_SOURCE } from '../apply-project';
import { CORVANE_RGB, LAMP_TYPES, type LampType, OTHER_LAMP } from './lamp-models';

/** Lamps of one model and length. */
export interface LampPart {
  readonly model: number;
  readonly length: number;
  readonly count: number;
}

/** A light source of the lamp, and what leads to it: the colour of a lightbar, or the 1-10V interface, counted from 0. */
export interface LampSource extends LightMixSource {
  readonly output: number;
}

/** What the user has told of the lamp. */
export interface Lamp {
  readonly type: LampType;
  readonly parts: readonly LampPart[];
  /** The lightbar hangs on the controller's bus. */
  readonly isOnBus: boolean;
}

/** What the controller has, as far as it matters to the lamp. */
export interface Outputs {
  readonly channelsCount: number;
  readonly interfacesCount: number;
  /** Which channel leads to an output now; -1 for none. */
  channelOf(output: number): number;
  /** Nothing else than a lamp hangs on an interface. */
  isFree(output: number): boolean;
}

/** Colours on the bus follow the channels behind those of a lightbar on the controller. */
const BUS_CHANNELS = 19;
/** To so many interfaces another lamp is thought to be connected. */
const OTHER_LAMP_SOURCES = 6;

export const isLightbar = (type: LampType | null): boolean =>
  type === LAMP_TYPES.LIGHTBAR_CORVANE || type === LAMP_TYPES.LIGHTBAR_MIX;

const isOther = ({ parts }: Lamp): boolean => parts[0]?.model === OTHER_LAMP;

/** The light sources of a lamp with the channels that are proposed for them, or with those that they have now. */
export function sourcesOf(lamp: Lamp, outputs: Outputs, keepsCurrent: boolean): readonly LampSource[] {
  const channelOf = (output: number) => {
    const hasCurrent = isLightbar(lamp.type) || isOther(lamp);
    if (keepsCurrent && hasCurrent) return outputs.channelOf(output);
    if (isOther(lamp)) return output < OTHER_LAMP_SOURCES && outputs.isFree(output) ? output : -1;
    return output + (isLightbar(lamp.type) && lamp.isOnBus ? BUS_CHANNELS : 0);
  };
  const assigned = (source: LampSource) => {
    const channel = channelOf(source.output);
    return { ...source, AssignedIlluminationChannel: channel < outputs.channelsCount ? channel : -1 };
  };
  if (isOther(lamp)) return unknownSources(outputs.interfacesCount).map(assigned);
  return knownSources(lamp.parts)
    .map(assigned)
    .sort((one, other) => one.AssignedIlluminationChannel - other.AssignedIlluminationChannel);
}

const unknownSources = (count: number): LampSource[] =>
  Array.from({ length: count }, (_, output) => ({
    LightSourceID: UNKNOWN_LIGHT_SOURCE,
    AssignedIlluminationChannel: -1,
    MaxBrightnessLumen: 0,
    MaxBrightnessWatt: 0,
    BrightnessDefinitionIsWatt: false,
    output,
  }));

/** What hangs on the same colour of several lightbars is driven together. */
const knownSources = (parts: readonly LampPart[]): readonly LampSource[] =>
  joined(
    parts.flatMap(({ model, length, count }) =>
      (getLightMixProject(model)?.LightSources ?? []).map((source) => ({
        ...scaled(source, length * count),
        output: source.AssignedIlluminationChannel + (model === CORVANE_RGB ? 4 : 0),
      })),
    ),
    ({ output }) => output,
  );

/** What is applied to the channels. Only a single lamp that the app knows brings a day along. */
export function projectOf({ type, parts }: Lamp, sources: readonly LampSource[]): LightMixProject {
  const project = type === LAMP_TYPES.LIGHTBAR_MIX ? undefined : getLightMixProject(parts[0]?.model ?? OTHER_LAMP);
  return {
    Name: type === LAMP_TYPES.LIGHTBAR_MIX ? 'Lirra Lightbar Project' : 'Custom',
    Fileversion: 103,
    LightSourceEditable: true,
    LightMixes: [],
    PredefinedColors: null,
    ...project,
    LightSources: joined(sources.filter((source) => source.AssignedIlluminationChannel >= 0)),
  };
}
