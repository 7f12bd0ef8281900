import { Component, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { WritePermissionRequired } from './write-permission-required';

/** A key that is only shown, and only while the user wants to read it. One that is typed has a text row of its type. */
@Component({
  selector: 'app-secret-row',
  imports: [IonButton, IonIcon, TranslatePipe, WritePermissionRequired],
  template: `
    <div class="row">
      <span class="name">{{ label() | translate }}</span>
      <span class="figure quiet">{{ value() && !visible() ? '••••••••' : value() || '---' }}</span>
      @if (value()) {
        <ion-button
          fill="clear"
          writePermissionRequired
          [attr.aria-label]="(label() | translate) + ', ' + ('SHARED.BUTTONS.SHOW' | translate)"
          [attr.aria-pressed]="visible()"
          (click)="visible.set(!visible())"
        >
          <ion-icon slot="icon-only" [name]="visible() ? 'eye-off' : 'eye'" aria-hidden="true" />
        </ion-button>
      }
    </div>
  `,
  styles: `
    ion-button {
      width: var(--app-touch);
      margin: -4px -8px -4px 0;
    }
  `,
})
export class SecretRow {
  readonly label = input.required<string>();
  readonly value = input.required<string | null>();
  protected readonly visible = signal(false);
}
