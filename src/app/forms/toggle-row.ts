import { Component } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { Row } from './row';

@Component({
  selector: 'app-toggle-row',
  imports: [FormField, IonItem, IonToggle, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-item>
        <ion-toggle [class]="marks()" [formField]="field()">{{ label() | translate }}</ion-toggle>
      </ion-item>
    }
  `,
})
export class ToggleRow extends Row<boolean> {}
