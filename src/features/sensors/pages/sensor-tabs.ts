import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import type { SensorParas } from '../sensor-model';
import { SensorTabsProvider } from '../sensor-tabs.provider';
import { SensorDetails } from './sensor-details';

/** One sensor with its settings. */
@Component({
  selector: 'app-sensor-tabs',
  imports: [PageHeader, SensorDetails, TranslatePipe],
  providers: [SensorTabsProvider],
  template: `
    <ion-header
      [heading]="sensor().name + (sensor().isVirtualSensor ? ' ' + ('SENSORS.VIRTUAL_SENSOR' | translate) : '')"
    />
    <app-sensor-details />
  `,
})
export class SensorTabsPage extends DetailsPage<SensorParas> {
  protected readonly editor = inject(SensorTabsProvider);
  protected readonly sensor = this.editor.copy;
}
