import { Component, input } from '@angular/core';
import type { TileInputs } from '@app/feature/tile-kind';
import { SensorGauge } from '../sensor-gauge';
import type { SensorParas } from '../sensor-model';

/** A gauge for each sensor. */
@Component({
  selector: 'app-sensors-tile',
  imports: [SensorGauge],
  template: `
    @for (sensor of records(); track sensor.resourceIndex) {
      <button type="button" (click)="show(sensor)">
        <!-- Of a gauge in a button, only the value is read out. -->
        <span class="spoken">{{ sensor.description || sensor.name }}</span>
        <app-sensor-gauge [sensor]="sensor" [label]="sensor.description || sensor.name" />
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 1fr 1fr;
      justify-items: center;
      row-gap: var(--app-gap);
    }
    button {
      position: relative;
      padding: 0;
      background: none;
      color: inherit;
    }
  `,
})
export class SensorsTile {
  readonly records = input<readonly SensorParas[]>([]);
  readonly open = input.required<TileInputs<SensorParas>['open']>();

  protected show({ resourceIndex, name }: SensorParas): void {
    this.open()({ sensorIndex: resourceIndex, sensorName: name });
  }
}
