import { Component, computed, input } from '@angular/core';
import type { Field } from '@angular/forms/signals';
import { SelectRow } from '@app/forms';
import type { SwitchFunction } from './switch-functions';

/** Chooses which timer, level control … drives a channel. Shown when there is a choice. */
@Component({
  selector: 'app-sp-sub-function-select',
  imports: [SelectRow],
  template: `<app-select-row [label]="label()" [field]="field()" [choices]="choices()" />`,
  host: { '[hidden]': '!choices().length' },
})
export class SpSubFunctionSelectComponent {
  readonly label = input.required<string>();
  readonly field = input.required<Field<number>>();
  readonly switchFunctions = input.required<readonly SwitchFunction[]>();
  readonly selectedSwitchFunction = input.required<number>();
  protected readonly choices = computed(
    () => this.switchFunctions().find(({ value }) => value === this.selectedSwitchFunction())?.switchSubFunctions ?? [],
  );
}
