import { Component, inject, input, linkedSignal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { RowGroup, TextRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';

/** Asks under which name the device is to appear in the user's cloud account. Ends with that. */
@Component({
  selector: 'app-my-quarv-modal',
  imports: [ModalFrame, RowGroup, TextRow, TranslatePipe],
  template: `
    <app-modal-frame
      action="SYSTEM.MODAL_MYQUARV.BTN_ADD_DEVICE"
      [heading]="'SYSTEM.MODAL_MYQUARV.TITLE' | translate"
      (done)="save()"
    >
      <div class="page">
        <p>{{ 'SYSTEM.MODAL_MYQUARV.QUARVDEVICEMUSTBECONNECTED' | translate }}</p>
        <app-row-group>
          <app-text-row label="SYSTEM.MODAL_MYQUARV.DEVICE_DESCRIPTION" [field]="form.description" />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
})
export class MyQuarvModalPage {
  declare readonly result?: string;
  /** The name that is proposed. */
  readonly description = input('');

  private readonly modals = inject(Modals);
  private readonly typed = linkedSignal(() => ({ description: this.description() }));
  protected readonly form = form(this.typed);

  protected save(): void {
    void this.modals.close(this.typed().description);
  }
}
