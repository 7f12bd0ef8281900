import { Component, input } from '@angular/core';
import { GaugeGrid } from '@app/feature/gauge-grid';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { SensorGauge } from '../sensor-gauge';
import type { SensorParas } from '../sensor-model';
import { isSensorInAlarm } from '../sensor-scale';
import { sensorsOf } from '../sensor.provider';

/** A gauge for each sensor. */
@Component({
  selector: 'app-sensors-tile',
  imports: [GaugeGrid, SensorGauge],
  template: `
    <app-gauge-grid [records]="records()" [awaited]="awaited()" [size]="size()" [open]="open()">
      <ng-template let-sensor let-size="size">
        <!-- Of a gauge in a button, only the value is read out. -->
        <span class="spoken">{{ sensor.description || sensor.name }}</span>
        <app-sensor-gauge [sensor]="sensor" [label]="sensor.description || sensor.name" [size]="size" />
      </ng-template>
    </app-gauge-grid>
  `,
  styles: ':host { display: contents; }',
})
export class SensorsTile {
  readonly records = input<readonly SensorParas[]>([]);
  readonly awaited = input(0);
  readonly size = input.required<TileInputs<SensorParas>['size']>();
  readonly open = input.required<TileInputs<SensorParas>['open']>();
}

export const sensorsTile: Tile<SensorParas> = {
  view: SensorsTile,
  source: {
    group: 1,
    resources: sensorsOf,
    isInAlarm: isSensorInAlarm,
    item: ({ description, Enabled }) => ({ subName: description, visible: Enabled }),
    // All sensors of a type have its name and a number.
    category: ({ sensorType, name }) => ({ order: sensorType, title: name.replace(/ \d+$/, '') }),
  },
};
