import { Component, input } from '@angular/core';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonSegment } from '@ionic/angular/ion-segment';
import { TranslatePipe } from '@ngx-translate/core';
import { Row } from './row';
import type { Choice } from './select-row';

/** One choice out of two or three, side by side. */
@Component({
  selector: 'app-segment-row',
  imports: [IonLabel, IonSegment, IonSegmentButton, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-segment
        class="state"
        [attr.aria-label]="label() | translate"
        [disabled]="state().disabled()"
        [value]="state().value()"
        (ionChange)="choose($event.detail.value)"
      >
        @for (choice of choices(); track choice.value) {
          <ion-segment-button [value]="choice.value">
            <ion-label>{{ choice.text | translate }}</ion-label>
          </ion-segment-button>
        }
      </ion-segment>
    }
  `,
  styles: `
    :host {
      padding: var(--app-gap);
    }
    .state {
      grid-auto-columns: 1fr;
    }
  `,
})
export class SegmentRow<T extends number | string> extends Row<T> {
  readonly choices = input.required<readonly Choice<T>[]>();

  protected choose(value: unknown): void {
    const choice = this.choices().find((choice) => choice.value === value);
    if (choice) this.state().controlValue.set(choice.value);
  }
}
