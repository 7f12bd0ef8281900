import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY } from 'rxjs';
import { RecordList } from '@app/feature/record-list';
import { Navigation } from '@app/navigation/navigation';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { LoggingProvider } from '@app/services/logging';
import { PageHeader } from '@app/widgets/page-header';
import { SensorTabsPage } from '../pages';
import type { SensorParas } from '../sensor-model';
import { controllerSensors } from '../sensor.provider';
import { SensorCard } from './sensor-card';

/** The sensors of a controller and what they measure. */
@Component({
  selector: 'app-sensors',
  imports: [IonContent, IonIcon, PageHeader, SensorCard, TranslatePipe],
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
            <app-sensor-card [sensor]="sensor" (click)="goToSensorDetailsPage(sensor)" />
          }
        </div>
      }
    </ion-content>
  `,
})
export class SensorsPage {
  private readonly provider = controllerSensors(inject(CURRENT_DEVICE).get());
  private readonly navigation = inject(Navigation);
  private readonly logging = inject(LoggingProvider);

  protected readonly list = new RecordList({
    installed: () => this.provider?.getInstalledResources() ?? EMPTY,
    read: (sensor) => this.provider!.getParasViewConnector(sensor, true),
    live: (index, sensor) => this.provider!.connectActivityStates(index, sensor),
  });

  constructor() {
    this.list.ReadPage();
  }

  protected goToSensorDetailsPage({ resourceIndex, name }: SensorParas): void {
    this.logging.log('userActions', `sensors go to details ${resourceIndex}`);
    void this.navigation.push(SensorTabsPage, {
      sensorIndex: resourceIndex,
      sensorName: name,
      callback: (_, sensor) => this.list.place(sensor),
    });
  }
}
