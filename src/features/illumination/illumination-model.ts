import type { Resource } from '@app/feature/bound-rows';

/**
 * One slot of a channel's day. A dimmable channel is as bright as it says at its time, and goes straight from one to the next. Of a
 * switched channel the first one switches it on, the second one off, and so on.
 */
export interface IlluminationTimePoint {
  /** Minutes after midnight. */
  readonly time: number;
  /** Percent; without meaning on a switched channel. */
  readonly brightness: number;
}

/** One channel: of a controller any lamp, of a luminaire the LEDs of one colour. */
export interface IlluminationChannelPara extends Resource {
  /** The user's own name for it; on luminaires the key of the name of its colour. */
  readonly description: string;
  /** In which it is drawn. */
  readonly Color: string;
  /** Percent. */
  readonly actBrightness: number | null;

  /** Sorted. Lists know only how many there are. */
  readonly IlluminationTimes: readonly IlluminationTimePoint[];
  readonly Dimmable: boolean;
  /** The channel whose day it runs, counted from 0; -1 for its own. */
  readonly IsCopyFrom: number;
  /** It shares its times with others, with which it mixes a colour. */
  readonly BelongsToMultichannel: boolean;
  readonly ShowOnDisplay: boolean;
  /** It gets darker when the water gets too warm. */
  readonly TempDepLightRed: boolean;

  readonly rainyDays: boolean;
  readonly darkenedByClouds: boolean;
  readonly darkenedByThunderstorm: boolean;
  readonly dependsOnMoonPhase: boolean;
  readonly seasonalLighting: boolean;

  /** Its place in the list of light sources; 255 for none. */
  readonly LightSourceID: number;
  /** Watts or, unless the flag is set, lumens; null where it isn't known. */
  readonly RadiationPower: number | null;
  readonly RadiationIsmWperW: boolean;

  /** How much later than others it sees a cloud. */
  readonly CloudTimeshift: number;
  /** How much later than others it runs, as the time of an ISO 8601 text. */
  readonly NormalTimeshift: string;
  /** Hours. */
  readonly BurnInDuration: number | null;
  /** Hours. */
  readonly operationHourMeter: number | null;

  /** The device has one moonlight, whichever channel shows it. */
  readonly MoonColorWord: number | null;
  /** Whether a luminaire follows another one. */
  readonly wirelessMode: number;
}

export const EMPTY_CHANNEL: IlluminationChannelPara = {
  resourceIndex: 0,
  description: '',
  Color: '#f4df42',
  actBrightness: null,
  IlluminationTimes: [],
  Dimmable: true,
  IsCopyFrom: -1,
  BelongsToMultichannel: false,
  ShowOnDisplay: false,
  TempDepLightRed: false,
  rainyDays: false,
  darkenedByClouds: false,
  darkenedByThunderstorm: false,
  dependsOnMoonPhase: false,
  seasonalLighting: false,
  LightSourceID: 255,
  RadiationPower: null,
  RadiationIsmWperW: false,
  CloudTimeshift: 0,
  NormalTimeshift: '1970-01-01T00:00:00Z',
  BurnInDuration: null,
  operationHourMeter: null,
  MoonColorWord: null,
  wirelessMode: 0,
};

/** It shines in any brightness, not only on and off. */
export const isDimmed = ({ Dimmable, BelongsToMultichannel }: IlluminationChannelPara): boolean =>
  Dimmable || BelongsToMultichannel;
