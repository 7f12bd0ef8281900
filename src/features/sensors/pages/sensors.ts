import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { ListCard } from '@app/widgets/list-card';
import { PageHeader } from '@app/widgets/page-header';
import { SensorTabsPage } from '../pages';
import { SensorGauge } from '../sensor-gauge';
import { sensorsOf } from '../sensor.provider';

/** The sensors of a controller and what they measure. */
@Component({
  selector: 'app-sensors',
  imports: [IonContent, IonIcon, ListCard, PageHeader, SensorGauge, TranslatePipe],
  template: `
    <ion-header [heading]="'SENSORS.TITLE' | translate" />
    <ion-content>
      @if (list.isEmpty()) {
        <div class="nothing">
          <ion-icon name="thermometer-outline" aria-hidden="true" />
          {{ 'SENSORS.NONE_INSTALLED' | translate }}
        </div>
      } @else {
        <div class="page cards">
          @for (sensor of list.records(); track sensor.resourceIndex) {
            <app-list-card
              [heading]="sensor.name + (sensor.isVirtualSensor ? ' ' + ('SENSORS.VIRTUAL_SENSOR' | translate) : '')"
              [description]="sensor.description"
              (click)="list.open(sensor)"
            >
              <app-sensor-gauge size="100" [sensor]="sensor" />
            </app-list-card>
          }
          @for (place of list.awaited(); track place.resourceIndex) {
            <div class="place"></div>
          }
        </div>
      }
    </ion-content>
  `,
})
export class SensorsPage {
  protected readonly list = new RecordList(sensorsOf(inject(DEVICE)), { details: SensorTabsPage });
}
