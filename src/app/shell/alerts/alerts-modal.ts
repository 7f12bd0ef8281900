import { Component, computed, inject } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { QuarvManagedDevicesProvider } from '@app/devices/managed-devices.provider';
import { Modals } from '@app/navigation/modals';
import { Navigation } from '@app/navigation/navigation';
import { LoggingProvider } from '@app/services/logging';
import { ModalFrame } from '@app/widgets/modal-frame';
import { AlarmProvider } from './alarm-provider';
import { alertTarget } from './alert-target';
import { type AppAlert, NEW_FIRMWARE } from './app-alert';

const SIGNS = { danger: 'alert-circle', warning: 'warning', info: 'information-circle' } as const;

/** All alerts. A tap on one leads to where people see to it. */
@Component({
  selector: 'app-alerts-modal',
  imports: [IonCard, IonIcon, ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame action="" [heading]="'ALERTS.TITLE' | translate">
      @if (cards().length) {
        <div class="page">
          @for (card of cards(); track $index) {
            <ion-card [color]="card.alert.color" [button]="card.isLink" (click)="openItemPage(card.alert)">
              <div>
                <ion-icon [name]="card.sign" aria-hidden="true" />
                <section>
                  <h2>{{ card.alert.title }}</h2>
                  <p>{{ card.alert.message }}</p>
                </section>
                @if (card.isLink) {
                  <ion-icon name="chevron-forward" class="arrow" aria-hidden="true" />
                }
              </div>
            </ion-card>
          }
        </div>
      } @else {
        <div class="nothing">
          <ion-icon name="notifications-outline" aria-hidden="true" />
          {{ 'ALERTS.EMPTY_MESSAGE' | translate }}
        </div>
      }
    </app-modal-frame>
  `,
  styles: `
    .page {
      display: grid;
      gap: var(--app-gap);
    }
    ion-card {
      margin: 0;
      border-radius: var(--app-radius);
      box-shadow: none;
    }
    ion-card div {
      display: flex;
      gap: 12px;
      padding: 12px var(--app-pad);
      text-align: start;
    }
    section {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    h2 {
      margin: 0;
      font-size: var(--app-text-l);
      font-weight: 600;
    }
    p {
      margin: 2px 0 0;
      font-size: var(--app-text-m);
      line-height: 1.4;
    }
    ion-card ion-icon {
      flex: none;
      font-size: 1.5rem;
    }
    ion-card .arrow {
      align-self: center;
      font-size: 16px;
      opacity: 0.7;
    }
  `,
})
export class AlertsModalPage {
  private readonly alarms = inject(AlarmProvider);
  private readonly devices = inject(QuarvManagedDevicesProvider);
  private readonly modals = inject(Modals);
  private readonly navigation = inject(Navigation);
  private readonly logging = inject(LoggingProvider);

  protected readonly cards = computed(() =>
    this.alarms.alerts().map((alert) => ({ alert, sign: SIGNS[alert.color], isLink: !!alertTarget(alert) })),
  );

  protected async openItemPage(alert: AppAlert): Promise<void> {
    const target = alertTarget(alert);
    if (!target) return;
    this.logging.log('userActions', `alerts-modal open ${target.log}`);
    // Whoever has seen which firmware there is needn't hear of it again.
    if (alert.type === NEW_FIRMWARE) {
      this.alarms.removeAlert(NEW_FIRMWARE);
      this.devices.setLastUpdateSkipped();
    }
    await this.modals.close();
    const { page, inputs } = target.visits.at(-1)!;
    await (target.isModal ? this.modals.open(page, inputs) : this.navigation.stack(target.visits));
  }
}
