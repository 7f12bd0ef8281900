import { Injectable } from '@angular/core';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { DeviceResources } from '@app/feature/device-resources';
import { above, below, limitsOf, shownIf, wholeNumber, within, withinDates, withinTimes } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { MOON_PHASE_MODE_ADVANCED, SIMULATION, type SimulationPara } from './simulation-codes';

const NUMBERS = [
  'cloudPauseMax',
  'cloudDurationMin',
  'cloudDurationMax',
  'cloudDarkeningMax',
  'cloudTimeOffset',
  'rainyDaysDarkening',
] as const;

@Injectable()
export class SimulationEditor extends DeviceRecordEditor<SimulationPara> {
  private readonly limits = getValidationParas(this.device).simulation;

  readonly form = this.formOfTold((row) => {
    const { limits } = this;
    for (const number of NUMBERS) {
      within(row[number], () => limitsOf(limits, number));
      wholeNumber(row[number]);
    }
    const [darkest, brightest] = [row.moonPhaseMinBrightness, row.moonPhaseMaxBrightness];
    for (const brightness of [darkest, brightest]) {
      within(brightness, () => ({ min: limits.moonPhaseMinBrightnessMin, max: limits.moonPhaseMaxBrightnessMax }));
      wholeNumber(brightness);
    }
    below(darkest, brightest);
    above(brightest, darkest);
    within(row.moonPhaseDays, () => limitsOf(limits, 'moonPhaseDays'));
    withinDates(row.moonPhaseDateOfFullMoon, () => ({
      min: limits.moonPhaseFullmoonAtMin,
      max: limits.moonPhaseFullmoonAtMax,
    }));
    withinTimes(row.moonPhaseDuration, () => ({
      min: limits.moonPhaseDurationMin,
      max: limits.moonPhaseDurationMax,
    }));

    const isAdvanced = ({ moonPhaseMode }: { moonPhaseMode: number }) => moonPhaseMode === MOON_PHASE_MODE_ADVANCED;
    shownIf(row, (record) => !isAdvanced(record), [row.moonPhaseStartTime, row.moonPhaseEndTime]);
    shownIf(row, isAdvanced, [row.moonPhaseDuration, row.moonPhaseFullMoonCenit, row.moonPhaseFullMoonShiftCenit]);
  });

  constructor() {
    super((device) => new DeviceResources(device, SIMULATION));
  }
}
