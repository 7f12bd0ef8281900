import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { dosingPumpsOf } from '../dosing-pump.provider';
import { DosingTabsPage } from '../pages';
import { PumpCard } from './pump-card';

/** The dosing pumps with what their containers hold, each with a button that doses while it is held. */
@Component({
  selector: 'app-dosing',
  imports: [IonContent, PageHeader, PumpCard, SegmentBar, TranslatePipe],
  template: `
    <ion-header [heading]="'DOSAGE.TITLE' | translate">
      <app-segment-bar
        [segments]="list.pages.segments()"
        [chosen]="list.pages.chosen()"
        (chosenChange)="list.turnTo($event)"
      />
    </ion-header>
    <ion-content>
      <div class="page cards">
        @for (pump of list.records(); track pump.resourceIndex) {
          <app-pump-card [pump]="pump" (details)="list.open(pump)" />
        }
        @for (place of list.awaited(); track place.resourceIndex) {
          <div class="place"></div>
        }
      </div>
    </ion-content>
  `,
})
export class DosingPage {
  protected readonly list = new RecordList(dosingPumpsOf(inject(DEVICE)), { details: DosingTabsPage, pageSize: 8 });
}
