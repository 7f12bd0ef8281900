/*
 * Keeps an editable copy of a chart's choice, with its period turned into two dates, and gives it
 * back as a choice on request.
 */
import { inject, linkedSignal, type Signal } from '@angular/core';
import { form, schema } from '@angular/forms/signals';
import { DEVICE } from '@app/services/current-device';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { type ChartChoice, periodOf, rangeOf, rangeRules } from './chart-choice';
import type { ChartFilterEdit } from './chart-filter-rows';

/** Made in a field: the form of a choice, which is edited apart from it until it is applied. */
export class ChartFilterForm {
  /**
   * Computed anew when the choice changes, which drops entries that were not applied.
   */
  private readonly edit = linkedSignal<ChartFilterEdit>(() => {
    const { period, compares, sources } = this.choice();
    return { ...rangeOf(period), compares, sources };
  });
  private readonly limits = getValidationParas(inject(DEVICE)).logbook;
  readonly rows = form(
    this.edit,
    schema((row) => rangeRules(row, this.edit, this.limits)),
  );

  constructor(private readonly choice: Signal<ChartChoice>) {}

  /**
   * The same day at both ends gives a period of 86,399 seconds, from its first second to its last.
   */
  entered(): ChartChoice {
    const { compares, sources } = this.edit();
    return { period: periodOf(this.edit()), compares, sources };
  }
}
