import { Component, input } from '@angular/core';
import type { Field } from '@angular/forms/signals';
import { IonItem } from '@ionic/angular/ion-item';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonSelect } from '@ionic/angular/ion-select';
import { TranslatePipe } from '@ngx-translate/core';
import { Row } from '@app/forms/row';
import { firstSubFunction, type SwitchFunction } from './switch-functions';

/** Chooses what drives a channel, and of that the first timer, level control … */
@Component({
  selector: 'app-sp-function-select',
  imports: [IonItem, IonSelect, IonSelectOption, TranslatePipe],
  template: `
    <ion-item>
      <ion-select
        labelPlacement="start"
        placeholder="---"
        interface="popover"
        [cancelText]="'SHARED.BUTTONS.CANCEL' | translate"
        [okText]="'SHARED.BUTTONS.OK' | translate"
        [value]="state().value()"
        (ionChange)="changeSwitchFunction($event.detail.value)"
      >
        <span slot="label">{{ label() | translate }}</span>
        @for (one of switchFunctions(); track one.value) {
          <ion-select-option [value]="one.value">{{ one.text | translate }}</ion-select-option>
        }
      </ion-select>
    </ion-item>
  `,
})
export class SpFunctionSelectComponent extends Row<number> {
  readonly switchFunctions = input.required<readonly SwitchFunction[]>();
  readonly subFunction = input.required<Field<number>>();

  protected changeSwitchFunction(value: number): void {
    const next = this.switchFunctions().find((one) => one.value === value);
    const subFunction = this.subFunction()();
    const before = { value: this.state().value(), subFunction: subFunction.value() };
    this.state().controlValue.set(value);
    subFunction.controlValue.set(firstSubFunction(next, before));
  }
}
