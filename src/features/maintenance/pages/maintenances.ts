import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { maintenancesOf } from '../maintenance.provider';
import { MaintenancePage } from '../pages';

/** The maintenances of a device, with the names that people gave them. */
@Component({
  selector: 'app-maintenances',
  imports: [IonContent, IonItem, IonLabel, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'MAINTENANCE.TITLE' | translate" />
    <ion-content>
      @if (list.isEmpty()) {
        <p class="nothing">{{ 'MAINTENANCE.NONE_INSTALLED' | translate }}</p>
      } @else {
        <div class="page">
          <div class="group">
            @for (maintenance of list.records(); track maintenance.resourceIndex) {
              <div>
                <ion-item button detail (click)="list.open(maintenance)">
                  <ion-label>
                    <h2>{{ 'MAINTENANCE.TITLE' | translate }} {{ maintenance.resourceIndex + 1 }}</h2>
                    @if (maintenance.description) {
                      <p>{{ maintenance.description }}</p>
                    }
                  </ion-label>
                </ion-item>
              </div>
            }
            @for (place of list.awaited(); track place.resourceIndex) {
              <div class="place"></div>
            }
          </div>
        </div>
      }
    </ion-content>
  `,
  styles: 'ion-item { --min-height: 4rem; }',
})
export class MaintenancesPage {
  protected readonly list = new RecordList(maintenancesOf(inject(DEVICE)), { details: MaintenancePage });
}
