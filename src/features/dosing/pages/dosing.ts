import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { RecordList } from '@app/feature/record-list';
import { PageHeader } from '@app/widgets/page-header';
import { dosingPumpsOf } from '../dosing-pump.provider';
import { DosingTabsPage } from '../pages';
import { PumpCard } from './pump-card';

/** The dosing pumps with what their containers hold, each with a button that doses while it is held. */
@Component({
  selector: 'app-dosing',
  imports: [IonContent, ListPagesBar, PageHeader, PumpCard, TranslatePipe],
  template: `
    <ion-header [heading]="'DOSAGE.TITLE' | translate">
      <app-list-pages [of]="list" />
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
  protected readonly list = new RecordList(dosingPumpsOf, { details: DosingTabsPage, pageSize: 8 });
}
