import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { asUnit, decimalText, toShown, type Unit } from './unit';

/** A value that is only shown. */
@Component({
  selector: 'app-value-row',
  imports: [TranslatePipe],
  template: `
    <div class="row">
      <span class="name">{{ label() | translate }}</span>
      <span class="figure quiet">{{ text() }}</span>
      @if (unit().text; as text) {
        <span class="unit">{{ text | translate }}</span>
      }
    </div>
  `,
})
export class ValueRow {
  readonly label = input.required<string>();
  readonly value = input.required<string | number | null>();
  readonly unit = input<Unit, string | Unit>({ text: '' }, { transform: asUnit });

  private readonly numbers = inject(LocaleNumberPipe);
  protected readonly text = computed(() => {
    const value = this.value();
    if (value === null) return '---';
    if (typeof value === 'string') return value;
    // As in a row that can be edited: its neighbours are.
    return this.numbers.typed(decimalText(toShown(value, this.unit()), this.unit()));
  });
}
