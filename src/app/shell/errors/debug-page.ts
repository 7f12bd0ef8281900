import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { of } from 'rxjs';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { ErrorHeader } from './error-header';
import { ErrorMessage } from './error-message';
import { ErrorPage } from './error-page';

/** The error page for the support: it also tells whether the link to the device is alive. */
@Component({
  selector: 'app-page-debug',
  imports: [ErrorHeader, ErrorMessage, IonContent, IonItem, IonLabel],
  template: `
    <app-error-header />
    <ion-content>
      <div class="page">
        <div class="group">
          <ion-item>
            <ion-label>getQuarvDeviceWebSocketProviderInformation_ConnectionStatus</ion-label>
            <span slot="end" class="figure">{{ status() }}</span>
          </ion-item>
        </div>
      </div>
      <app-error-message [crashReport]="crashReport()" />
    </ion-content>
  `,
})
export class DebugPage extends ErrorPage {
  protected readonly status = toSignal(inject(CURRENT_DEVICE).get()?.connectionStatus$ ?? of(0));
}
