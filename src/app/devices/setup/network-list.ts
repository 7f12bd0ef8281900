import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { lockClosed } from 'ionicons/icons';
import { auth_mode } from '@core/model/wifi-module';
import type { HeardNetwork } from '@platform/phone-wifi';
import type { WifiNetwork } from '../wifi-module-api';

addIcons({ lockClosed });

/** The phone doesn't tell how a network encrypts. */
type Listed = HeardNetwork & Partial<WifiNetwork>;

/** The lower end of each step of a signal but the first, in dBm. */
const STEPS = [-90, -75, -60];

/** Wireless networks to choose from, each with its signal and, where it needs a key, a lock. */
@Component({
  selector: 'app-network-list',
  imports: [IonIcon, IonItem, IonSpinner, TranslatePipe],
  template: `
    @if (networks().length) {
      <div class="group">
        @for (network of networks(); track network.ssid) {
          <ion-item button detail (click)="picked.emit(network)">
            <svg slot="start" viewBox="0 0 24 24" aria-hidden="true">
              @for (bar of bars; track bar) {
                <rect
                  width="4"
                  rx="1"
                  [attr.x]="1 + bar * 6"
                  [attr.y]="16 - bar * 5"
                  [attr.height]="6 + bar * 5"
                  [class.lit]="bar <= strength(network)"
                />
              }
            </svg>
            <span>{{ network.ssid }}</span>
            @if (isLocked(network)) {
              <ion-icon
                slot="end"
                name="lock-closed"
                [attr.aria-label]="'DEVICES.ADD_DEVICE_WIZARD.NEEDS_KEY' | translate"
              />
            }
          </ion-item>
        }
      </div>
    } @else {
      <p class="waiting">
        <ion-spinner aria-hidden="true" />
        {{ 'DEVICES.ADD_DEVICE_WIZARD.SLIDE_SELECT_NETWORK.SCAN_TEXT' | translate }}
      </p>
    }
  `,
  styles: `
    svg {
      width: 24px;
      height: 24px;
      fill: var(--app-track);
    }
    .lit {
      fill: var(--app-accent);
    }
    span {
      overflow-wrap: anywhere;
    }
    ion-icon {
      font-size: 16px;
      color: var(--app-soft);
    }
  `,
})
export class NetworkList<Network extends Listed> {
  readonly networks = input.required<readonly Network[]>();
  readonly picked = output<Network>();

  protected readonly bars = [0, 1, 2, 3];

  protected strength({ rssi }: Listed): number {
    return STEPS.filter((step) => rssi >= step).length;
  }

  protected isLocked({ encryptionType }: Listed): boolean {
    return encryptionType !== undefined && encryptionType !== auth_mode.ENC_TYPE_NONE;
  }
}
