import { schema } from '@angular/forms/signals';
import { runDaysRules } from '@app/feature/run-days-rows';
import { deviceText, editableIf, type Limits, limitsOf, shownIf, wholeNumber, within, withinTimes } from '@app/forms';
import { isDosingPump } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { getDecPartForView } from '@core/model/sensor-descriptions';
import {
  CONTAINER,
  DOSINGPUMP_CONTROLMODE as CONTROL,
  DOSINGPUMP_SWITCHMODE as MODE,
  type DosingPumpPara,
  dosesNothing,
} from './dosing-pump-model';
import { slowestFlow } from './pump-flow';

export type PumpLimits = ValidationParas['dosingPump'];

/** What the device knows of its pumps, beside what all do. */
export const offeredBy = (device: QuarvDevice) => {
  const since = (what: Parameters<typeof supports<'dosingPump'>>[2]) => supports(device, 'dosingPump', what);
  return {
    monitoring: since('fillLevelMonitoringMinFirmware'),
    recording: since('measurementDataMinFirmware'),
    control: since('controllingMinFirmware'),
    containerType: since('containerTypeSupportedMinFirmware'),
    desiredFlow: since('flowrateAdjustedSupportedMinFirmware'),
    fillLevelDir: since('fillLevelDirMinFirmware'),
    fullSpeed: since('manuAtFullSpeedMinFirmware'),
    amount: since('doseAmountMinFirmware'),
    offAndContinuous: since('SMOffAndContSupportedMinFirmware'),
    isDoser: isDosingPump(device),
  };
};
export type Offered = ReturnType<typeof offeredBy>;

/** In mL. Of a large container the device counts tenths of a litre. */
function containerLimits(limits: PumpLimits, name: 'capacity' | 'minimum', { ContainerType }: DosingPumpPara): Limits {
  const unit = ContainerType === CONTAINER.LARGE ? 100 : 1;
  const { min, max } = limitsOf(limits, name);
  return { min: unit * min, max: unit * max };
}

/** The threshold lies within the container, once that has a size. */
function thresholdLimits(limits: PumpLimits, pump: DosingPumpPara): Limits {
  const { min, max } = containerLimits(limits, 'minimum', pump);
  const { capacity } = pump;
  return { min, max: capacity && capacity >= min && capacity <= max ? capacity : max };
}

/** A change of each dose is an amount or a percentage; both together may come to more. */
function controlLimits(limits: PumpLimits, { controlMode }: DosingPumpPara, factor = 1): Limits {
  const { min, max } = limitsOf(limits, controlMode === CONTROL.ADDON ? 'controlFactorAddon' : 'controlFactorAdaptive');
  return { min: factor * min, max: factor * max };
}

export const flowLimits = ({ maxSpeed, flowrate }: DosingPumpPara): Limits => ({
  min: slowestFlow(maxSpeed, flowrate ?? 0),
  max: flowrate ?? 0,
  step: 0.1,
});

/** What a pump is, and what becomes of its container. */
export const settingsRules = (
  limits: PumpLimits,
  offered: Offered,
  pump: () => DosingPumpPara,
  mayChangeSpeed: () => boolean,
) =>
  schema<DosingPumpPara>((row) => {
    const container = [row.capacity, row.minimum];
    const corrections = [row.controlFactor, row.controlLimitUp, row.controlLimitDown];
    const control = [row.controllingValue, row.controlAtDeviation, ...corrections];
    const flow = [row.flowrate, row.flowrateAdjusted];
    const driver = [row.switchIndex, row.levelControlIndex, row.levelControlFunction];

    deviceText(row.description, () => limits.descriptionMaxLength);
    within(row.capacity, () => containerLimits(limits, 'capacity', pump()));
    within(row.minimum, () => thresholdLimits(limits, pump()));
    within(row.controlAtDeviation, () => ({
      ...limitsOf(limits, 'controlDeviation'),
      step: 10 ** -getDecPartForView(pump().controllingValue, 0),
    }));
    within(row.controlFactor, () => controlLimits(limits, pump()));
    for (const limit of [row.controlLimitUp, row.controlLimitDown])
      within(limit, () => controlLimits(limits, pump(), limits.controlLimitFactor));
    within(row.flowrate, () => ({ ...limitsOf(limits, 'flowrate'), step: 0.1 }));
    within(row.flowrateAdjusted, () => flowLimits(pump()));
    for (const number of [...container, ...corrections]) wholeNumber(number);

    shownIf(row, () => offered.recording, [row.RecordMeasurement]);
    shownIf(row, () => offered.monitoring, [row.fillLevelMonitoringDisabled]);
    shownIf(row, () => offered.fillLevelDir, [row.FillLevelCountDown]);
    shownIf(row, () => offered.containerType, [row.ContainerType]);
    shownIf(row, () => offered.control, [row.controlMode, ...control]);
    shownIf(row, () => offered.desiredFlow, [row.flowrateAdjusted]);
    shownIf(row, () => offered.fullSpeed, [row.ManuAtSetSpeed]);
    shownIf(row, () => offered.isDoser, [row.levelControlIndex, row.levelControlFunction]);
    shownIf(row, () => !offered.isDoser, [row.switchIndex]);

    editableIf(row, (pump) => !dosesNothing(pump), [row.RecordMeasurement]);
    editableIf(row, ({ fillLevelMonitoringDisabled }) => !fillLevelMonitoringDisabled, [
      ...container,
      row.alarm,
      row.FillLevelCountDown,
    ]);
    editableIf(row, ({ controlMode }) => controlMode !== CONTROL.NONE, control);
    editableIf(row, mayChangeSpeed, [row.ManuAtSetSpeed]);
    editableIf(row, ({ SwitchMode }) => SwitchMode !== MODE.CONTINUOUS, [row.maxSpeed, ...flow]);
    editableIf(row, ({ mode_SwitchIndex }) => mode_SwitchIndex, driver);
  });

/** When a pump doses, unless something else drives it. */
export const planRules = (limits: PumpLimits) =>
  schema<DosingPumpPara>((row) => {
    const automatic = [row.dosingsPerDay, row.ratePerDosing, row.alwaysDoseAt];
    within(row.dosingsPerDay, () => limitsOf(limits, 'dosingsPerDay'));
    wholeNumber(row.dosingsPerDay);
    within(row.ratePerDosing, () => ({ ...limitsOf(limits, 'ratePerDosingAuto'), step: 0.1 }));
    withinTimes(row.alwaysDoseAt, () => ({ min: '00:00', max: '23:59' }));
    shownIf(row, ({ SwitchMode }) => SwitchMode === MODE.AUTODOSING, automatic);
    runDaysRules(row, limits);
    editableIf(row, ({ mode_SwitchIndex }) => !mode_SwitchIndex, [
      row.SwitchMode,
      ...automatic,
      row.dayMode,
      row.weekdays,
      row.interval,
      row.startIntervalOffset,
    ]);
  });
