import { Component, input } from '@angular/core';
import type { ToggleCustomEvent } from '@ionic/angular';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { Row } from './row';

@Component({
  selector: 'app-toggle-row',
  imports: [IonItem, IonToggle, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-item>
        <ion-toggle
          [class]="marks()"
          [disabled]="state().disabled()"
          [checked]="state().value()"
          (ionChange)="choose($event)"
          >{{ label() | translate }}</ion-toggle
        >
      </ion-item>
    }
  `,
})
export class ToggleRow extends Row<boolean> {
  /** Asked before a change counts. Until then, and when the answer is no, the toggle stays as it was. */
  readonly mayChange = input<(value: boolean) => Promise<boolean>>();

  protected async choose({ detail, target }: ToggleCustomEvent): Promise<void> {
    const mayChange = this.mayChange();
    if (mayChange) {
      // Its bound value never changed, so that the binding doesn't put it back.
      target.checked = this.state().value();
      if (!(await mayChange(detail.checked))) return;
    }
    this.state().controlValue.set(detail.checked);
  }
}
