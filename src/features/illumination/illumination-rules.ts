import { schema } from '@angular/forms/signals';
import { deviceText, editableIf, limitsOf, onStep, shownIf, wholeNumber, within, withinTimes } from '@app/forms';
import { isController, isLargeController } from '@core/model/family';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { IlluminationChannelPara } from './illumination-model';

export type IlluminationLimits = ValidationParas['illumination'];

/** What 15 bits hold: whole lumens, or hundredths of a watt. */
const POWER = { lumens: { min: 0, max: 32767, step: 1 }, watts: { min: 0, max: 327.67, step: 0.01 } };

/** The settings that a device has for its channels. `isWatts` tells in which unit the light output stands now. */
export const channelRules = (device: QuarvDevice, limits: IlluminationLimits, isWatts: () => boolean) =>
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
