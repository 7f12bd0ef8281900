import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { WritePermissionRequired } from './write-permission-required';

/** The last row of a group to which people add others. */
@Component({
  selector: 'app-add-row',
  imports: [IonButton, IonIcon, TranslatePipe, WritePermissionRequired],
  template: `
    <ion-button
      expand="full"
      fill="clear"
      type="button"
      writePermissionRequired
      [disabled]="disabled()"
      (click)="add.emit()"
    >
      <ion-icon slot="start" name="add" aria-hidden="true" />
      {{ 'SHARED.BUTTONS.ADD' | translate }}
    </ion-button>
  `,
  styles: `
    ion-button {
      min-height: var(--app-row-height);
      margin: 0;
    }
  `,
})
export class AddRow {
  /** Nothing can be added now. */
  readonly disabled = input(false);
  readonly add = output();
}
