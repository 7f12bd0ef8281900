import {
  type CurrentPumpGroupParaSet,
  clockText,
  GROUP_MODE,
  secondsOf,
  WaveForm,
  WavePattern,
} from './stream-group-model';

/** A ready pattern of waves, as the phone keeps it. */
export interface PumpPresetTemplate {
  readonly Fileversion: number;
  /** No two have the same one. */
  readonly Description: string;
  /** Its picture. */
  readonly ImageIndex: number;
  readonly CanBeDeleted: boolean;
  /** As in the device; only the mode and the flow sensor are used. */
  readonly Word: number;
  /** Minutes after midnight. These and the last field are kept, and never used. */
  readonly Start: number;
  readonly End: number;
  readonly WaveForm: number;
  readonly WavePattern: number;
  /** Seconds. */
  readonly MinWaveDuration: number;
  readonly MaxWaveDuration: number;
  readonly MinDuration: number;
  readonly MaxDuration: number;
  /** Percent. */
  readonly RandomReduction: number;
  readonly WaveIntensityInverse: number;
  readonly ActivationDetails: number;
}

type Presets = readonly PumpPresetTemplate[];

const { PERMANENT, RANDOM, SEQUENCE1, FLOWSENSORCONTROLLED } = GROUP_MODE;
const { None, Sinus, Square } = WaveForm;
const { Random, Swelling, Oscillating, Uniform } = WavePattern;

const BUILT_IN = [
  ['Lagoon', RANDOM, Sinus, Random, 8, 14, 120, 480, 50, 40],
  ['Atoll', RANDOM, Sinus, Random, 6, 14, 60, 240, 70, 20],
  ['Reef crest', RANDOM, Sinus, Random, 3, 11, 60, 120, 90, 0],
  ['Calm shore', PERMANENT, Sinus, Swelling, 8, 14, 1800, 1800, 0, 30],
  ['Gyre', SEQUENCE1, Sinus, Oscillating, 7, 14, 60, 180, 0, 20],
  ['Short pulse', PERMANENT, Square, Uniform, 2, 2, 1800, 1800, 0, 20],
  ['Constant', PERMANENT, None, Uniform, 1, 1, 1800, 1800, 0, 30],
] as const;

export const BUILT_IN_PRESETS: Presets = BUILT_IN.map(
  (
    [Description, Word, WaveForm, WavePattern, MinWaveDuration, MaxWaveDuration, MinDuration, MaxDuration, ...percents],
    ImageIndex,
  ) => ({
    Fileversion: 1,
    Description,
    ImageIndex,
    CanBeDeleted: false,
    Word,
    Start: 0,
    End: 0,
    WaveForm,
    WavePattern,
    MinWaveDuration,
    MaxWaveDuration,
    MinDuration,
    MaxDuration,
    RandomReduction: percents[0],
    WaveIntensityInverse: percents[1],
    ActivationDetails: 0,
  }),
);

/** The picture of those that people have saved. */
const CUSTOM_IMAGE = BUILT_IN.length;

/** The built-in ones, and those of a stored list that have other names. */
export const withBuiltIn = (stored: Presets): Presets =>
  [...BUILT_IN_PRESETS, ...stored].filter(
    ({ Description }, i, all) => all.findIndex((preset) => preset.Description === Description) === i,
  );

/** Old firmware knows neither other patterns nor control by a flow sensor. */
export const isForOldFirmware = ({ WavePattern, Word }: PumpPresetTemplate): boolean =>
  WavePattern === Random && (Word & 15) !== FLOWSENSORCONTROLLED;

/** What a preset changes in a set: neither when it runs nor what else its words hold. */
export const settingsOf = (preset: PumpPresetTemplate): Partial<CurrentPumpGroupParaSet> => ({
  description: preset.Description,
  Mode: preset.Word & 15,
  FlowSensorIndex: (preset.Word >> 12) & 3,
  MinDuration: clockText(preset.MinDuration),
  MaxDuration: clockText(preset.MaxDuration),
  WaveForm: preset.WaveForm,
  WavePattern: preset.WavePattern,
  MinWaveDuration: preset.MinWaveDuration,
  MaxWaveDuration: preset.MaxWaveDuration,
  RandomReduction: preset.RandomReduction,
  WaveIntensity: 100 - preset.WaveIntensityInverse,
});

export const presetOf = (set: CurrentPumpGroupParaSet): PumpPresetTemplate => ({
  Fileversion: 1,
  Description: set.description,
  ImageIndex: CUSTOM_IMAGE,
  CanBeDeleted: true,
  Word: set.Mode | (set.ActivationMode << 4) | (set.FlowSensorIndex << 12) | (set.Reserved << 14),
  Start: Math.floor((secondsOf(set.Start) || 0) / 60),
  End: Math.floor((secondsOf(set.End) || 0) / 60),
  WaveForm: set.WaveForm,
  WavePattern: set.WavePattern,
  MinWaveDuration: set.MinWaveDuration ?? 0,
  MaxWaveDuration: set.MaxWaveDuration ?? 0,
  MinDuration: secondsOf(set.MinDuration),
  MaxDuration: secondsOf(set.MaxDuration),
  RandomReduction: set.RandomReduction ?? 0,
  WaveIntensityInverse: 100 - (set.WaveIntensity ?? 100),
  ActivationDetails: set.ActivationDetails,
});

/** The name with the first number that is free, as "Wave 2" for "Wave 12". It is cut to so many letters. */
export function numberedName(presets: Presets, name: string, most: number): string {
  const base = name.replace(/ ?\d+$/, '');
  for (let number = 1; ; number++) {
    const end = ` ${number}`;
    const numbered = base.slice(0, most - end.length) + end;
    if (!presets.some(({ Description }) => Description === numbered)) return numbered;
  }
}

/** Takes the place of the one with its name, or the last one. */
export function withPreset(presets: Presets, preset: PumpPresetTemplate): Presets {
  const place = presets.findIndex(({ Description }) => Description === preset.Description);
  if (place < 0) return [...presets, preset];
  const { ImageIndex, CanBeDeleted } = presets[place]!;
  return presets.with(place, { ...preset, ImageIndex, CanBeDeleted });
}
