/*
 * Draws a toggle and a settings button for one boolean field, whose state hides or disables both
 * together. It doesn't write to the field: a flipped toggle and a pressed button go out as events,
 * and the parent decides what follows.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { Row } from '@app/forms/row';

/** One of the device's ways into a network: a switch, and a button for the rest of its settings. */
@Component({
  selector: 'app-interface-row',
  imports: [IonButton, IonIcon, IonItem, IonToggle, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-item>
        <ion-toggle
          [disabled]="state().disabled()"
          [checked]="state().value()"
          (ionChange)="switched.emit($event.detail.checked)"
        >
          {{ label() | translate }}
          @if (network()) {
            <span class="unit">{{ network() }}</span>
          }
        </ion-toggle>
      </ion-item>
      <ion-button
        fill="clear"
        aria-haspopup="dialog"
        [attr.aria-label]="(label() | translate) + ', ' + ('NETWORK.SETTINGS' | translate)"
        [disabled]="state().disabled()"
        (click)="opened.emit()"
      >
        <ion-icon slot="icon-only" name="settings-outline" aria-hidden="true" />
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }
    :host([hidden]) {
      display: none;
    }
    ion-item {
      flex: 1;
      min-width: 0;
    }
    ion-button {
      width: var(--app-touch);
      margin: 0 8px 0 0;
    }
    .unit {
      display: block;
    }
  `,
})
export class InterfaceRow extends Row<boolean> {
  /** The name of the network that it joins, or is. */
  readonly network = input<string | null>(null);
  /**
   * Carries the new position of the toggle. The toggle is bound to the field's value in one
   * direction only, so the parent has to bring the field in line.
   */
  readonly switched = output<boolean>();
  /**
   * Carries no value; the parent tells by the row it listens on which settings to open.
   */
  readonly opened = output();
}
