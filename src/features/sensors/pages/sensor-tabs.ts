import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { chartSegment, DeviceChart } from '@app/feature/device-chart';
import { PageHeader } from '@app/widgets/page-header';
import { type Segment, SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { keepsMeasurements } from '@core/model/device-abilities';
import type { SensorParas } from '../sensor-model';
import { SensorTabsProvider } from '../sensor-tabs.provider';
import { SensorDetails } from './sensor-details';

/** One sensor with its settings, and what it has measured. */
@Component({
  selector: 'app-sensor-tabs',
  imports: [DeviceChart, PageHeader, SegmentBar, SensorDetails, Tab, TabViews, TranslatePipe],
  providers: [SensorTabsProvider],
  template: `
    <ion-header
      [heading]="sensor().name + (sensor().isVirtualSensor ? ' ' + ('SENSORS.VIRTUAL_SENSOR' | translate) : '')"
    >
      <app-segment-bar [segments]="segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="details"><app-sensor-details /></ng-template>
      <ng-template tab="chart"><app-device-chart kind="sensors" [index]="index()" [editor]="editor" /></ng-template>
    </app-tab-views>
  `,
})
export class SensorTabsPage extends DetailsPage<SensorParas> {
  protected readonly editor = inject(SensorTabsProvider);
  protected readonly sensor = this.editor.copy;
  protected readonly tab = signal('details');
  private readonly chart = chartSegment(this.editor);
  private readonly isRecorded = keepsMeasurements(this.editor.device);

  protected readonly segments = computed((): Segment[] => [
    {
      value: 'details',
      text: 'SENSORS.VIEW_DETAILS.TITLE',
      icon: 'settings-outline',
      ...this.editor.stateOf(this.editor.details),
    },
    // A virtual sensor repeats what others measure.
    { ...this.chart(), disabled: this.chart().disabled || !this.isRecorded || this.sensor().isVirtualSensor },
  ]);
}
