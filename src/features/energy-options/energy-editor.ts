import { Injectable } from '@angular/core';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { limitsOf, shownIf, wholeNumber, within } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { LirraKQEnergyOptionsPara } from './energy-codes';
import { energyOptionsOf, hasFan } from './energy.provider';

@Injectable()
export class EnergyEditor extends DeviceRecordEditor<LirraKQEnergyOptionsPara> {
  readonly hasFan = hasFan(this.device);

  readonly form = this.formOfTold((row) => {
    const { energyOptions: limits } = getValidationParas(this.device);
    within(row.maxOutputPower, () => limitsOf(limits, 'maxOutputPower'));
    within(row.maxHeatsinkTemp, () => limitsOf(limits, 'maxHeatsinkTemp'));
    within(row.maxFanSpeed, () => limitsOf(limits, 'maxFanSpeed'));
    for (const number of [row.maxOutputPower, row.maxHeatsinkTemp, row.maxFanSpeed]) wholeNumber(number);
    // A profile sets its speed all the same.
    shownIf(row, () => this.hasFan, [row.maxFanSpeed]);
  });

  /** A profile sets what the luminaire has told: it lacks the rest, or refuses it. */
  choose(profile: Partial<LirraKQEnergyOptionsPara>): void {
    const options = this.copy();
    const told = Object.entries(profile).filter(([field]) => options[field as keyof typeof options] !== null);
    this.editFields(Object.fromEntries(told) as typeof profile);
  }

  constructor() {
    super(energyOptionsOf);
  }
}
