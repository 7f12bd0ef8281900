import { Component, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { WritePermissionRequired } from '@app/forms/write-permission-required';
import type { TileManuMode } from './tile-kind';

/** Begins and ends a feature's manual mode. */
@Component({
  selector: 'app-manual-mode-toggle',
  imports: [IonItem, IonToggle, TranslatePipe, WritePermissionRequired],
  template: `
    <ion-item lines="none">
      <ion-toggle
        labelPlacement="end"
        justify="start"
        writePermissionRequired
        [checked]="mode().enabled()"
        (ionChange)="mode().enable($event.detail.checked)"
      >
        {{ 'SHARED.MANU_MODE' | translate }}
        @if (mode().enabled()) {
          <small>{{ 'SHARED.MANU_MODE_ENDS' | translate }}</small>
        }
      </ion-toggle>
    </ion-item>
  `,
  styles: `
    :host {
      display: block;
      flex: none;
    }
    ion-item {
      --background: transparent;
      --min-height: var(--app-row-height);
    }
    ion-toggle::part(label) {
      margin-block: 0;
      white-space: normal;
    }
    small {
      display: block;
      color: var(--app-soft);
      font-size: var(--app-text-s);
    }
  `,
})
export class ManualModeToggle {
  readonly mode = input.required<TileManuMode>();
}
