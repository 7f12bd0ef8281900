import { applyEach, applyWhen, schema } from '@angular/forms/signals';
import { editableIf, type Limits, limitsOf, onStep, shownIf, wholeNumber, within } from '@app/forms';
import { supports } from '@core/model/limits/supports';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { analyserRules } from '../analyser-rules';
import { type KhWardenPagePara, steersPh, steersPumps } from './kh-warden-model';

const limitsFor = (device: QuarvDevice) => getValidationParas(device).khWarden;

/** Which settings are shown, editable and valid. Each alarm limit ends at the other one. */
export const settingsRules = (device: QuarvDevice, analyser: () => KhWardenPagePara) => {
  const limits = limitsFor(device);
  const lower = (): Limits => {
    const { min, max, step } = limitsOf(limits, 'minimum');
    return { min, max: Math.min(max, analyser().alarmThresholdMax ?? max), step };
  };
  const upper = (): Limits => {
    const { min, max, step } = limitsOf(limits, 'maximum');
    return { min: Math.max(min, analyser().alarmThresholdMin ?? min), max, step };
  };
  return schema<KhWardenPagePara>((row) => {
    analyserRules(row, device, {
      measurementsPerDay: limitsOf(limits, 'measurementsPerDay'),
      tubeVolume: limitsOf(limits, 'sampleTubeVolume'),
    });
    within(row.probeVolume, () => limitsOf(limits, 'sampleVolume'));
    within(row.correctionFactor, () => limitsOf(limits, 'correctionFactor'));
    [row.probeVolume, row.correctionFactor].forEach(wholeNumber);
    within(row.alarmThresholdMin, lower);
    within(row.alarmThresholdMax, upper);
    shownIf(row, () => supports(device, 'khWarden', 'correctionFactorMinFirmware'), [row.correctionFactor]);
    editableIf(row, ({ enabled }) => enabled, [
      row.correctionFactor,
      row.pumpChannelReagent,
      row.pumpChannelWaste,
      row.probeVolume,
      row.alarmEnabled,
    ]);
    editableIf(row, ({ enabled, alarmEnabled }) => enabled && alarmEnabled, [
      row.alarmShutoffControl,
      row.alarmThresholdMin,
      row.alarmThresholdMax,
    ]);
  });
};

/**
 * The same for what the result steers. While the analyser is about to be off, nobody can reach it, and so it refuses nothing. A new
 * one can be switched on whatever it holds.
 */
export const controlRules = (device: QuarvDevice, analyser: () => KhWardenPagePara) => {
  const limits = limitsFor(device);
  const ofMode = (name: 'factor' | 'limit') => () => {
    const { controlMode: mode } = analyser();
    return limitsOf(limits.controlLimits[mode] ?? limits.controlLimits[0]!, name);
  };
  /** A pH controller takes the first channel. What the others hold then, nobody sees. */
  const isUsed = (channel: number) => {
    const { controlMode: mode } = analyser();
    return steersPumps(mode) || (steersPh(mode) && channel === 0);
  };
  return schema<KhWardenPagePara>((row) => {
    within(row.nominalValue, () => limitsOf(limits, 'nominalValue'));
    applyEach(row.controlChannels, (channel) =>
      applyWhen(
        channel,
        ({ pathKeys }) => isUsed(Number(pathKeys().at(-1))),
        (used) => {
          for (const [value, name] of [
            [used.Factor, 'factor'],
            [used.LimitUp, 'limit'],
            [used.LimitDown, 'limit'],
          ] as const) {
            within(value, ofMode(name));
            onStep(value, ofMode(name));
          }
        },
      ),
    );
    editableIf(row, () => analyser().enabled, [row.nominalValue, row.controlMode, row.controlChannels]);
  });
};
