import { Component, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonRadio } from '@ionic/angular/ion-radio';
import { TranslatePipe } from '@ngx-translate/core';
import { Row } from './row';
import type { Choice } from './select-row';

/** One choice out of a few, each with a row of its own. */
@Component({
  selector: 'app-choice-rows',
  imports: [FormField, IonIcon, IonItem, IonRadio, IonRadioGroup, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-radio-group class="group" [attr.aria-label]="label() | translate" [formField]="field()">
        @for (choice of choices(); track choice.value) {
          <div>
            <ion-item>
              @if (choice.icon) {
                <ion-icon slot="start" color="primary" [name]="choice.icon" aria-hidden="true" />
              }
              <ion-radio [value]="choice.value" [disabled]="state().disabled() || !!choice.disabled">{{
                choice.text | translate
              }}</ion-radio>
            </ion-item>
          </div>
        }
      </ion-radio-group>
    }
  `,
  // All of the group's columns.
  styles: `
    :host {
      grid-column: 1 / -1;
    }
    ion-icon {
      font-size: 24px;
    }
  `,
})
export class ChoiceRows<T> extends Row<T> {
  readonly choices = input.required<readonly Choice<T>[]>();
}
