import { hidden, max, min, required, schema, type SchemaPath } from '@angular/forms/signals';
import { limitsOf, wholeNumber, within, withinTimes } from '@app/forms';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import { type CurrentPumpGroupParaSet, GROUP_MODE, WaveForm, WavePattern } from './stream-group-model';

export type StreamGroupLimits = ValidationParas['streamGroups'];
type Set = CurrentPumpGroupParaSet;

const { NONE, PERMANENTANTI, FLOWSENSORCONTROLLED } = GROUP_MODE;
const hasWaves = ({ Mode }: Set) => Mode !== NONE && Mode !== FLOWSENSORCONTROLLED;

/**
 * What a set's mode and waves need. Old firmware knows neither patterns nor intensities. A set is saved as a whole, so that what its
 * hidden rows hold blocks no save.
 */
export const setRules = (limits: StreamGroupLimits, wavePatternAndIntensitySupported: boolean) =>
  schema<Set>((set) => {
    const onlyIf = (condition: (set: Set) => boolean, rows: SchemaPath<unknown>[]) => {
      for (const row of rows) hidden(row, { when: ({ valueOf }) => !condition(valueOf(set)) });
    };
    const isSupported = () => wavePatternAndIntensitySupported;

    const stepLimits = () => ({ min: limits.modeDurationMin, max: limits.modeDurationMax });
    withinTimes(set.MinDuration, stepLimits);
    withinTimes(set.MaxDuration, stepLimits);
    onlyIf((set) => hasWaves(set) && set.Mode > PERMANENTANTI, [set.MinDuration, set.MaxDuration]);
    onlyIf(({ Mode }) => Mode === FLOWSENSORCONTROLLED && isSupported(), [set.FlowSensorIndex]);

    required(set.MinWaveDuration);
    min(set.MinWaveDuration, limits.waveDurationMin);
    max(set.MinWaveDuration, ({ valueOf }) => valueOf(set.MaxWaveDuration) ?? limits.waveDurationMax);
    required(set.MaxWaveDuration);
    min(set.MaxWaveDuration, ({ valueOf }) => valueOf(set.MinWaveDuration) ?? limits.waveDurationMin);
    max(set.MaxWaveDuration, limits.waveDurationMax);
    onlyIf((set) => hasWaves(set) && set.WaveForm !== WaveForm.None, [set.MinWaveDuration, set.MaxWaveDuration]);

    within(set.RandomReduction, () => limitsOf(limits, 'waveReduction'));
    wholeNumber(set.RandomReduction);
    within(set.WaveIntensity, () => limitsOf(limits, 'waveIntensity'));
    wholeNumber(set.WaveIntensity);
    onlyIf(hasWaves, [set.WaveForm]);
    onlyIf((set) => hasWaves(set) && isSupported(), [set.WavePattern, set.WaveIntensity]);
    onlyIf((set) => hasWaves(set) && (!isSupported() || set.WavePattern === WavePattern.Random), [set.RandomReduction]);
  });
