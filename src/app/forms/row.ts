import { computed, Directive, input } from '@angular/core';
import type { Field } from '@angular/forms/signals';

/** A settings row: a label (a text's key) and one field, whose rules decide whether it is shown, editable and valid. */
@Directive({ host: { '[hidden]': 'state().hidden()' } })
export abstract class Row<T> {
  readonly label = input.required<string>();
  readonly field = input.required<Field<T>>();
  protected readonly state = computed(() => this.field()());

  /**
   * Classes of the Ionic control, which then tells screen readers too. It looks for its own classes, and now and then
   * writes them anew from the framework's.
   */
  protected readonly marks = computed(() =>
    this.state().invalid() ? 'ng-invalid ng-touched ion-invalid ion-touched' : '',
  );
}
