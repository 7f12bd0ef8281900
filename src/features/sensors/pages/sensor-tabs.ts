import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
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
    <ion-header [heading]="sensorName() + (isVirtual() ? ' ' + ('SENSORS.VIRTUAL_SENSOR' | translate) : '')" />
    <app-sensor-details />
  `,
})
export class SensorTabsPage {
  readonly sensorIndex = input(0);
  readonly sensorName = input('');
  /** Hears of each read, so that the page below shows the same. */
  readonly callback = input<(index: number, sensor: SensorParas) => void>();

  private readonly tabs = inject(SensorTabsProvider);
  protected readonly isVirtual = computed(() => this.tabs.copy().isVirtualSensor);

  ionViewWillEnter(): void {
    this.tabs.sensorName = this.sensorName();
    this.tabs.open(this.sensorIndex(), this.callback());
  }
}
