import { Component, inject, input } from '@angular/core';
import { Modals } from '@app/navigation/modals';
import { ColorPickerModal } from '@app/widgets/pages';
import { PickRow } from './pick-row';
import { Row } from './row';

/** A colour, which the record holds as "#" and six digits. */
@Component({
  selector: 'app-color-row',
  imports: [PickRow],
  template: `
    @if (!state().hidden()) {
      <app-pick-row
        [label]="label()"
        [value]="state().value() || '---'"
        [disabled]="state().disabled()"
        (pick)="pick()"
      >
        <span class="swatch" [style.background]="state().value()"></span>
      </app-pick-row>
    }
  `,
  styles: `
    .swatch {
      width: 28px;
      height: 28px;
      margin-inline-end: 12px;
      border: 1px solid var(--app-soft);
      border-radius: 50%;
    }
  `,
})
export class ColorRow extends Row<string> {
  /** Colours that the picker offers at once, in place of its own. */
  readonly presetColors = input<readonly string[]>();
  private readonly modals = inject(Modals);

  protected async pick(): Promise<void> {
    const presetColors = this.presetColors();
    const color = await this.modals.open(ColorPickerModal, {
      ...(this.state().value() && { color: this.state().value() }),
      ...(presetColors && { presetColors }),
    });
    // Whoever confirms the same one has changed nothing.
    if (color && color.toLowerCase() !== this.state().value().toLowerCase()) this.state().controlValue.set(color);
  }
}
