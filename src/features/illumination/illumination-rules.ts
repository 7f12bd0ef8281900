import { schema, validate } from '@angular/forms/signals';
import { deviceText, editableIf, limitsOf, onStep, shownIf, wholeNumber, within, withinTimes } from '@app/forms';
import { isController, isLargeController } from '@core/model/family';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { mayCopy } from './illumination-codes';
import type { IlluminationChannelPara } from './illumination-model';

export type IlluminationLimits = ValidationParas['illumination'];

/** What 15 bits hold: whole lumens, or hundredths of a watt. */
const POWER = { lumens: { min: 0, max: 32767, step: 1 }, watts: { min: 0, max: 327.67, step: 0.01 } };

/** A channel whose day another one is to run; nothing is known of it until the device has told whom it copies itself. */
export interface Source {
  readonly index: number;
  readonly isCircle: boolean;
}

/**
 * The settings that a device has for its channels. `isWatts` tells in which unit the light output stands now, `source` from where the
 * day is to come.
 */
export const channelRules = (
  device: QuarvDevice,
  limits: IlluminationLimits,
  isWatts: () => boolean,
  source: () => Source | undefined,
) =>
  schema<IlluminationChannelPara>((row) => {
    const power = () => (isWatts() ? POWER.watts : POWER.lumens);
    within(row.BurnInDuration, () => limitsOf(limits, 'burnInDuration'));
    wholeNumber(row.BurnInDuration);
    deviceText(row.description, () => limits.descriptionMaxLength);
    within(row.CloudTimeshift, () => limitsOf(limits, 'timeshiftClouds'));
    withinTimes(row.NormalTimeshift, () => ({
      min: limits.timeshiftIlluminationRunMin,
      max: limits.timeshiftIlluminationRunMax,
    }));
    within(row.RadiationPower, power);
    onStep(row.RadiationPower, power);

    validate(row.IsCopyFrom, ({ value, valueOf }) => {
      const { index, isCircle } = source() ?? {};
      const refused = (kind: string) => ({ kind, message: `ILLUMINATION.VIEW_DETAILS.NO_COPY.${kind}` });
      if (!mayCopy(valueOf(row), device)) return refused('FULL');
      if (value() >= 0 && value() !== index) return { kind: 'asked' };
      return value() >= 0 && isCircle ? refused('CIRCLE') : undefined;
    });

    const own = [row.IsCopyFrom, row.Dimmable];
    editableIf(row, ({ BelongsToMultichannel }) => !BelongsToMultichannel, own);
    editableIf(row, () => isController(device), [row.RadiationPower, row.RadiationIsmWperW, row.LightSourceID]);
    shownIf(row, () => isController(device), [
      row.Dimmable,
      row.TempDepLightRed,
      row.BurnInDuration,
      row.rainyDays,
      row.darkenedByClouds,
      row.darkenedByThunderstorm,
    ]);
    shownIf(row, () => isLargeController(device), [
      row.IsCopyFrom,
      row.description,
      row.Color,
      row.CloudTimeshift,
      row.NormalTimeshift,
    ]);
  });
