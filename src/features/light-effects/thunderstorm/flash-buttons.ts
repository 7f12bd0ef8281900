/*
 * Draws one button for each entry of a fixed list of three and sends the number of the pressed one
 * to the device through `triggerFlash`. The component keeps no state about a press, and nothing
 * here waits for a save. In the two-column grid the last button spans the whole width.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { WritePermissionRequired } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { type Flash, triggerFlash } from './thunderstorm.provider';

/** Lightning by hand: whoever presses a button sees in the tank what comes of it. */
@Component({
  selector: 'app-flash-buttons',
  imports: [IonButton, TranslatePipe, WritePermissionRequired],
  template: `
    @for (flash of flashes; track flash.number) {
      <ion-button expand="block" fill="outline" writePermissionRequired (click)="trigger(flash.number)">
        {{ flash.text | translate }}
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 0 var(--app-gap);
    }
    ion-button {
      min-width: 0;
      margin-block: 2px;
    }
    ion-button:last-child {
      grid-column: 1 / -1;
    }
  `,
})
export class FlashButtons {
  private readonly device = inject(DEVICE);
  /**
   * `number` is both the key by which the loop tracks a button and the value that is sent.
   */
  protected readonly flashes: readonly { number: Flash; text: string }[] = [
    { number: 1, text: 'THUNDERSTORM.VIEW_GENERAL.FLASH1' },
    { number: 2, text: 'THUNDERSTORM.VIEW_GENERAL.FLASH2' },
    { number: 3, text: 'THUNDERSTORM.VIEW_GENERAL.FLASH_ALL' },
  ];

  /**
   * A failure ends here silently: without the empty handler RxJS would report it as an unhandled
   * error.
   */
  protected trigger(flash: Flash): void {
    triggerFlash(this.device, flash).subscribe({ error: () => undefined });
  }
}
