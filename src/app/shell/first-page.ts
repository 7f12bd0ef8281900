import { Component, DestroyRef, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent, IonHeader, IonIcon, IonItem, IonLabel, IonSpinner, IonTitle, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc';
import { exhaustMap, map, of, startWith, switchMap, timer } from 'rxjs';
import { LocaleFormats } from '@app/services/locale-formats';
import { DEVICE_EPOCH } from '@core/link/code-data-pair';
import { CONSTANTS } from '@core/model/constants';
import { GENERIC_CODES } from '@core/model/codes/generic-codes';
import { connectNearbyDevice } from './nearby-device';

dayjs.extend(utc);

const { CODE_GENERIC_FIRMWAREVERSION, CODE_GENERIC_PRODUCTID, CODE_GENERIC_DATE, CODE_GENERIC_TIME } = GENERIC_CODES;
const SHOWN = [CODE_GENERIC_FIRMWAREVERSION, CODE_GENERIC_PRODUCTID, CODE_GENERIC_DATE, CODE_GENERIC_TIME];

/** The device whose Wi-Fi the phone has joined: its clock, and what it is. */
@Component({
  selector: 'app-first-page',
  imports: [IonContent, IonHeader, IonIcon, IonItem, IonLabel, IonSpinner, IonTitle, IonToolbar, TranslatePipe],
  template: `
    <ion-header>
      <ion-toolbar><ion-title>Aquarium</ion-title></ion-toolbar>
    </ion-header>
    <ion-content>
      @if (link() === 'lost') {
        <div class="nothing" role="status">
          <ion-icon name="alert-circle" aria-hidden="true" />
          {{ 'DEVICES.ALERT_CONNECTION_FAILED.MESSAGE' | translate }}
        </div>
      } @else if (reading(); as reading) {
        <div class="page">
          <div class="clock">
            <time class="figure">{{ reading.clock.format(formats.TIME_FORMAT) }}</time>
            <span>{{ reading.clock.format(formats.LONG_DATE_FORMAT) }}</span>
          </div>
          <div class="group">
            <ion-item>
              <ion-label>{{ 'APP_HELP.DEVICE_MODEL' | translate }}</ion-label>
              <span slot="end" class="figure product">{{ reading.productId }}</span>
            </ion-item>
            <ion-item>
              <ion-label>{{ 'APP.ALERT_SYSTEM_REQUIREMENTS_ERROR.FIRMWARE' | translate }}</ion-label>
              <span slot="end" class="figure firmware">{{ reading.firmware }}</span>
            </ion-item>
          </div>
        </div>
      } @else {
        <div class="nothing" role="status">
          <ion-spinner aria-hidden="true" />
          {{ 'DEVICES.CONNECTING_MESSAGE' | translate }}
        </div>
      }
    </ion-content>
  `,
  styles: `
    .clock {
      display: grid;
      justify-items: center;
      gap: var(--app-gap);
      padding: 2.5rem 0;
      color: var(--app-soft);
    }
    time {
      color: var(--app-ink);
      font-size: var(--app-figure-xl);
      line-height: 1;
    }
  `,
})
export class FirstPage {
  private readonly device = connectNearbyDevice();
  protected readonly formats = inject(LocaleFormats);

  /** A device that doesn't answer at first may still be starting. */
  protected readonly link = toSignal(
    this.device.connectionStatus$.pipe(
      switchMap((isHeard, index) => {
        if (isHeard) return of('live');
        return index ? of('lost') : timer(CONSTANTS.CONNECTION_LOST_DELAY).pipe(map(() => 'lost'));
      }),
      startWith('opening'),
    ),
  );

  private readonly answers = toSignal(
    timer(0, 1000).pipe(
      exhaustMap(() =>
        this.device.EnqueueCodesForEnquiryAsync(
          SHOWN.map((code) => ({ code: this.device.GetDeviceDependentCode(code) })),
          true,
        ),
      ),
    ),
  );
  protected readonly reading = computed(() => {
    const [firmware, productId, date, time] = this.answers()?.map(({ data }) => data) ?? [];
    if (date === undefined || time === undefined) return undefined;
    return { firmware, productId, clock: dayjs.unix(DEVICE_EPOCH).utc().add(date, 'day').add(time, 'minute') };
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.device.destroy());
  }
}
