import { Component, input, output } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueRow } from './value-row';

/**
 * An output that something takes over while it is ticked, as a maintenance or a light scene. Only then does its content tell what
 * happens to it: a toggle at "off" would look as if the output were switched off.
 */
@Component({
  selector: 'app-used-row',
  imports: [IonCheckbox, TranslatePipe, ValueRow],
  template: `
    <ion-checkbox
      [attr.aria-label]="label() | translate"
      [checked]="used()"
      (ionChange)="usedChange.emit($event.detail.checked)"
    />
    <div>
      <ng-content />
      @if (!used()) {
        <app-value-row [label]="label()" [value]="unused() | translate" />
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
export class UsedRow {
  readonly label = input.required<string>();
  readonly used = input.required<boolean>();
  /** The key of what is said of an output that stays as it is. */
  readonly unused = input.required<string>();
  readonly usedChange = output<boolean>();
}
