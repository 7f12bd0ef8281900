import { Component, input } from '@angular/core';
import type { Field } from '@angular/forms/signals';
import { SelectRow } from '@app/forms';
import { firstSubFunction, type SwitchFunction } from './switch-functions';

/** Chooses what drives a channel, and of that the first timer, level control … */
@Component({
  selector: 'app-sp-function-select',
  imports: [SelectRow],
  template: `
    <app-select-row
      [label]="label()"
      [field]="field()"
      [choices]="switchFunctions()"
      [mayChange]="takeSubFunctionAlong"
    />
  `,
})
export class SpFunctionSelectComponent {
  readonly label = input.required<string>();
  readonly field = input.required<Field<number>>();
  readonly switchFunctions = input.required<readonly SwitchFunction[]>();
  readonly subFunction = input.required<Field<number>>();

  protected readonly takeSubFunctionAlong = (value: number): Promise<boolean> => {
    const next = this.switchFunctions().find((one) => one.value === value);
    const subFunction = this.subFunction()();
    const before = { value: this.field()().value(), subFunction: subFunction.value() };
    subFunction.controlValue.set(firstSubFunction(next, before));
    return Promise.resolve(true);
  };
}
