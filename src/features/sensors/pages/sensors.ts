import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ListContent } from '@app/feature/list-content';
import { RecordList } from '@app/feature/record-list';
import { ListCard } from '@app/widgets/list-card';
import { PageHeader } from '@app/widgets/page-header';
import { SensorTabsPage } from '../pages';
import { SensorGauge } from '../sensor-gauge';
import { sensorsOf } from '../sensor.provider';

/** The sensors of a controller and what they measure. */
@Component({
  selector: 'app-sensors',
  imports: [ListCard, ListContent, PageHeader, SensorGauge, TranslatePipe],
  template: `
    <ion-header [heading]="'SENSORS.TITLE' | translate" />
    <app-list-content cards icon="thermometer-outline" none="SENSORS.NONE_INSTALLED" [of]="list">
      @for (sensor of list.records(); track sensor.resourceIndex) {
        <app-list-card
          [heading]="sensor.name + (sensor.isVirtualSensor ? ' ' + ('SENSORS.VIRTUAL_SENSOR' | translate) : '')"
          [description]="sensor.description"
          (click)="list.open(sensor)"
        >
          <app-sensor-gauge size="100" [sensor]="sensor" />
        </app-list-card>
      }
    </app-list-content>
  `,
})
export class SensorsPage {
  protected readonly list = new RecordList(sensorsOf, { details: SensorTabsPage });
}
