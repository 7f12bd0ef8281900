import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { Alerts } from '@app/services/alerts';
import { ModalFrame } from '@app/widgets/modal-frame';

/** Asks before it closes, and doesn't close at all while it works. */
@Component({
  selector: 'app-staying-modal',
  imports: [IonButton, ModalFrame],
  template: `
    <app-modal-frame heading="A modal that stays" action="Done" (done)="modals.close('done')">
      <div class="page">
        <ion-button expand="block" data-tour="staying" (click)="works.set(!works())">{{
          works() ? 'Stop working' : 'Work'
        }}</ion-button>
      </div>
    </app-modal-frame>
  `,
})
export class StayingModalPage {
  declare readonly result?: string;
  protected readonly modals = inject(Modals);
  protected readonly works = signal(false);

  constructor() {
    const alerts = inject(Alerts);
    stayOpen({ while: this.works, ask: () => alerts.ask('APP.CONFIRM_DISCARD_CHANGES.MESSAGE') });
  }
}
