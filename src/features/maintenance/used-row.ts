import { Component } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueRow } from '@app/forms';
import { Row } from '@app/forms/row';

/**
 * An output that a maintenance takes over while it is ticked. Only then does its content tell what happens to it: a toggle at "off"
 * would look as if the output were switched off.
 */
@Component({
  selector: 'app-used-row',
  imports: [IonCheckbox, TranslatePipe, ValueRow],
  template: `
    <ion-checkbox
      [attr.aria-label]="label() | translate"
      [checked]="state().value()"
      (ionChange)="state().controlValue.set($event.detail.checked)"
    />
    <div>
      <ng-content />
      @if (!state().value()) {
        <app-value-row [label]="label()" [value]="'MAINTENANCE.INACTIVE' | translate" />
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }
    ion-checkbox {
      flex: none;
      padding: 10px 4px 10px var(--app-pad);
    }
    div {
      flex: 1;
      min-width: 0;
    }
  `,
})
export class UsedRow extends Row<boolean> {}
