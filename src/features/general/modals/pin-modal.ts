/*
 * Asks for the old PIN and twice for the new one, and closes with a number for the caller. The
 * three typed texts live in one signal, and the rules of the form decide whether saving or
 * removing may go ahead. Saving needs the whole form to be valid, removing only the old PIN.
 */
import { Component, inject, input, signal } from '@angular/core';
import { form, maxLength, validate } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { RowGroup, shownIf, TextRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';

/** Sets, changes or removes the PIN of a device. Ends with the new one, or with 0 for none. */
@Component({
  selector: 'app-pin-modal',
  imports: [IonButton, ModalFrame, RowGroup, TextRow, TranslatePipe],
  template: `
    <app-modal-frame typing [heading]="'GENERAL.MODAL_PIN.TITLE' | translate" [ready]="form().valid()" (done)="save()">
      @if (pin()) {
        <ion-button
          footer
          expand="block"
          fill="outline"
          color="danger"
          [disabled]="form.oldPin().invalid()"
          (click)="removePin()"
        >
          {{ 'GENERAL.MODAL_PIN.REMOVE_PIN' | translate }}
        </ion-button>
      }
      <div class="page">
        <p>{{ 'GENERAL.MODAL_PIN.MESSAGE' | translate }}</p>
        <app-row-group>
          <app-text-row digits type="password" label="GENERAL.MODAL_PIN.OLD" [field]="form.oldPin" />
          <app-text-row digits type="password" label="GENERAL.MODAL_PIN.NEW" [field]="form.newPin" />
          <app-text-row digits type="password" label="GENERAL.MODAL_PIN.REPEAT" [field]="form.repeatPin" />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
})
export class PinModal {
  /**
   * Only declared, so the class creates no field of its own for it; it gives the type of what the
   * modal ends with.
   */
  declare readonly result?: number;
  /** The four digits of the present one; null without any. */
  readonly pin = input<string | null>(null);

  private readonly modals = inject(Modals);
  /**
   * Texts, not numbers, so that leading zeros count while typing and comparing: 0042 is not 42.
   */
  private readonly typed = signal({ oldPin: '', newPin: '', repeatPin: '' });
  protected readonly form = form(this.typed, (row) => {
    const isNot = { kind: 'pin' };
    for (const pin of [row.oldPin, row.newPin, row.repeatPin]) maxLength(pin, 4);
    // Without a present PIN there is nothing to ask for. Hidden, the empty old PIN doesn't hold up
    // the form, though it differs from null.
    shownIf(row, () => !!this.pin(), [row.oldPin]);
    validate(row.oldPin, ({ value }) => (value() === this.pin() ? undefined : isNot));
    // Four zeros stand for no PIN.
    validate(row.newPin, ({ value }) => (/^(?!0000)\d{4}$/.test(value()) ? undefined : isNot));
    // Depends on both fields, so a later change of the new PIN makes the repetition invalid again.
    validate(row.repeatPin, ({ value, valueOf }) => (value() === valueOf(row.newPin) ? undefined : isNot));
  });

  /**
   * The number loses leading zeros: 0042 ends as 42. It can't be 0, which would mean removal,
   * since the rule for the new PIN rejects 0000.
   */
  protected save(): void {
    if (this.form().valid()) void this.modals.close(Number(this.typed().newPin));
  }

  /**
   * What stands in the other two fields doesn't matter here.
   */
  protected removePin(): void {
    if (this.form.oldPin().valid()) void this.modals.close(0);
  }
}
