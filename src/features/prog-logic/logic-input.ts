import { Component, input } from '@angular/core';
import type { Field } from '@angular/forms/signals';
import { SpFunctionSelectComponent } from '@app/feature/sp-function-select';
import { SpSubFunctionSelectComponent } from '@app/feature/sp-sub-function-select';
import type { SwitchFunction } from '@app/feature/switch-functions';
import { RowGroup, ToggleRow } from '@app/forms';

/** What one input of a logic function follows. */
@Component({
  selector: 'app-logic-input',
  imports: [RowGroup, SpFunctionSelectComponent, SpSubFunctionSelectComponent, ToggleRow],
  template: `
    <app-row-group [heading]="heading()">
      <app-sp-function-select
        label="PROG_LOGIC.INPUT_FUNCTION"
        [field]="selected()"
        [subFunction]="subFunction()"
        [switchFunctions]="switchFunctions()"
      />
      <app-sp-sub-function-select
        label="PROG_LOGIC.INPUT_SUB_FUNCTION"
        [field]="subFunction()"
        [selectedSwitchFunction]="selected()().value()"
        [switchFunctions]="switchFunctions()"
      />
      <app-toggle-row label="PROG_LOGIC.INPUT_INVERT" [field]="inverse()" />
    </app-row-group>
  `,
})
export class LogicInput {
  readonly heading = input.required<string>();
  readonly switchFunctions = input.required<readonly SwitchFunction[]>();
  readonly selected = input.required<Field<number>>();
  readonly subFunction = input.required<Field<number>>();
  readonly inverse = input.required<Field<boolean>>();
}
