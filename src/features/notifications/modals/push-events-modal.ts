import { Component, inject, input, linkedSignal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { NO_DEVICE_NEEDED } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { ModalFrame } from '@app/widgets/modal-frame';
import { Family } from '@core/model/family';
import type { DeviceVersions } from '@core/model/limits/supports';
import { EventRows, pushEventRules } from '../event-rows';
import { eventSourcesOf, eventsWith, type NotificationsPagePara } from '../push-event-model';

/** All that begins is told, as long as people don't choose otherwise. */
const USUAL = eventsWith({ NEW: true, ONGOING: false, OVER: false }, 60);

/** Chooses the events of a device that need not be connected: somebody else brings them there. */
@Component({
  selector: 'app-push-events-modal',
  imports: [EventRows, ModalFrame, TranslatePipe],
  providers: [NO_DEVICE_NEEDED],
  template: `
    <app-modal-frame
      [heading]="'NOTIFICATIONS.TITLE.NOTIFICATIONS' | translate"
      [ready]="form().valid()"
      (done)="modals.close(events())"
    >
      <div class="page"><app-event-rows [form]="form" [sources]="sources()" /></div>
    </app-modal-frame>
  `,
})
export class PushEventsModalPage {
  declare readonly result?: NotificationsPagePara;
  readonly device = input<DeviceVersions>({ family: Family.Medrix4, firmwareVersion: Infinity });
  /** What was chosen before. */
  readonly chosen = input<NotificationsPagePara>();

  protected readonly modals = inject(Modals);
  protected readonly events = linkedSignal(() => this.chosen() ?? USUAL);
  protected readonly form = form(this.events, pushEventRules);

  constructor() {
    stayOpen();
  }

  protected sources() {
    return eventSourcesOf(this.device());
  }
}
