import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { Held } from '@app/feature/held';
import { WritePermissionRequired } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { setManuDosing } from '../dosing-actions';
import type { DosingPumpPara } from '../dosing-pump-model';
import { PumpRow } from '../pump-row';

/** A pump in the list. */
@Component({
  selector: 'app-pump-card',
  imports: [Held, IonButton, IonIcon, PumpRow, TranslatePipe, WritePermissionRequired],
  template: `
    <app-pump-row [pump]="pump()" (details)="details.emit()">
      <ion-button
        fill="outline"
        writePermissionRequired
        [held]="dose"
        [heldAfter]="150"
        [attr.aria-label]="
          ('DOSAGE.VIEW_SETTINGS.BUTTON_DOSE' | translate) + ' ' + (pump().description || pump().resourceIndex + 1)
        "
      >
        <ion-icon slot="icon-only" name="water" aria-hidden="true" />
      </ion-button>
    </app-pump-row>
  `,
  styles: `
    :host {
      display: block;
      padding: 12px var(--app-pad);
      border-radius: var(--app-radius);
      background: var(--app-surface);
    }
    ion-button {
      --border-radius: 50%;
      --padding-end: 0;
      --padding-start: 0;
      z-index: 1;
      width: var(--app-touch);
      min-width: 0;
      height: var(--app-touch);
      margin: 0;
      -webkit-touch-callout: none;
    }
    ion-icon {
      font-size: 24px;
    }
  `,
})
export class PumpCard {
  readonly pump = input.required<DosingPumpPara>();
  readonly details = output();
  private readonly device = inject(DEVICE);
  protected readonly dose = () => setManuDosing(this.device, this.pump().resourceIndex);
}
