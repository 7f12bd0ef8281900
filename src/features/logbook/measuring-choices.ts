import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { LogbookMeasuringParameters, LogbookMeasuringUnits } from './category-types';
import type { CategoryEdit } from './category-edit';

/** Neither in the list of what people measure nor in that of units: they write it themselves. */
export const OTHER = '';

const PARAMETERS = 'LOGBOOK.MEASURING_PARAMETERS';
const UNITS = 'LOGBOOK.MEASURING_UNITS';

/** What people measure, and in which units, by the names in their language: these are what a category keeps. Made in a field. */
export class MeasuringChoices {
  private readonly translate = inject(TranslateService);
  private readonly other = { value: OTHER, text: 'LOGBOOK.MODAL_ADD_EDIT_SOURCE.OTHER' };

  readonly parameters = [
    ...this.choices(LogbookMeasuringParameters.map(({ key }) => `${PARAMETERS}.${key}`)),
    this.other,
  ];

  unitsOf(parameter: string) {
    const { units } = this.known(parameter) ?? { units: LogbookMeasuringUnits };
    return [...this.choices(units.map((key) => `${UNITS}.${key}`)), this.other];
  }

  /** What comes with a parameter: its name and the unit that is mostly used. */
  withParameter(parameter = this.name(`${PARAMETERS}.${LogbookMeasuringParameters[0].key}`)) {
    const known = this.known(parameter);
    const unit = known ? this.name(`${UNITS}.${known.units[0]}`) : OTHER;
    return { parameter, name: parameter, unit, ownUnit: '' } satisfies Partial<CategoryEdit>;
  }

  /** The name among the choices, if it is one. */
  chosen(choices: readonly { readonly value: string }[], name: string): string {
    return choices.some(({ value }) => value === name) ? name : OTHER;
  }

  private known(parameter: string) {
    return LogbookMeasuringParameters.find(({ key }) => this.name(`${PARAMETERS}.${key}`) === parameter);
  }

  private choices(keys: readonly string[]) {
    return keys
      .map((key) => this.name(key))
      .sort()
      .map((name) => ({ value: name, text: name }));
  }

  private name(key: string): string {
    return this.translate.instant(key);
  }
}
