import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { chartState, DeviceChart } from '@app/feature/device-chart';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { keepsMeasurements } from '@core/model/device-abilities';
import type { SensorParas } from '../sensor-model';
import { SensorTabsProvider } from '../sensor-tabs.provider';
import { SensorDetails } from './sensor-details';

/** One sensor with its settings, and what it has measured. */
@Component({
  selector: 'app-sensor-tabs',
  imports: [DeviceChart, PageHeader, SensorDetails, Tab, TabBar, TabViews, TranslatePipe],
  providers: [SensorTabsProvider],
  template: `
    <ion-header
      [heading]="sensor().name + (sensor().isVirtualSensor ? ' ' + ('SENSORS.VIRTUAL_SENSOR' | translate) : '')"
    >
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="SENSORS.VIEW_DETAILS.TITLE" icon="settings-outline" [form]="editor.details">
        <app-sensor-details />
      </ng-template>
      <ng-template tab="GRAPH.TITLE" [state]="chart()">
        <app-device-chart kind="sensors" [index]="index()" [editor]="editor" />
      </ng-template>
    </app-tab-views>
  `,
})
export class SensorTabsPage extends DetailsPage<SensorParas> {
  protected readonly editor = inject(SensorTabsProvider);
  protected readonly sensor = this.editor.copy;
  private readonly isRecorded = keepsMeasurements(this.editor.device);
  private readonly recorded = chartState(this.editor);
  /** A virtual sensor repeats what others measure. */
  protected readonly chart = computed(() =>
    this.isRecorded && !this.sensor().isVirtualSensor ? this.recorded() : { icon: 'time-outline', disabled: true },
  );
}
