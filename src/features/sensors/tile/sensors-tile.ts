import { Component, computed, input } from '@angular/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { GaugeComponent } from '@app/widgets/gauge';
import { SensorGauge } from '../sensor-gauge';
import type { SensorParas } from '../sensor-model';
import { sensorsOf } from '../sensor.provider';

/** A gauge for each sensor. */
@Component({
  selector: 'app-sensors-tile',
  imports: [GaugeComponent, SensorGauge],
  template: `
    @for (sensor of records(); track sensor.resourceIndex) {
      <button type="button" (click)="open()(sensor)">
        <!-- Of a gauge in a button, only the value is read out. -->
        <span class="spoken">{{ sensor.description || sensor.name }}</span>
        <app-sensor-gauge [sensor]="sensor" [label]="sensor.description || sensor.name" [size]="gaugeSize()" />
      </button>
    }
    @for (place of places(); track $index) {
      <arc-gauge aria-hidden="true" displayValue="---" [size]="gaugeSize()" />
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: 1 0 auto;
      grid-template-columns: 1fr 1fr;
      align-content: space-evenly;
      justify-items: center;
      row-gap: var(--app-gap);
      --gauge-room: 50cqi;
    }
    button {
      position: relative;
      padding: 0;
      background: none;
      color: inherit;
    }
    /* Below the unit the gauges are empty. */
    :host(.clipped) {
      flex: 1 1 0;
      overflow: hidden;
    }
    button:only-child {
      grid-column: span 2;
    }
  `,
  host: { '[class.clipped]': 'isLow() && records().length + awaited() <= 2' },
})
export class SensorsTile {
  readonly records = input<readonly SensorParas[]>([]);
  readonly awaited = input(0);
  readonly size = input.required<TileInputs<SensorParas>['size']>();
  readonly open = input.required<TileInputs<SensorParas>['open']>();
  protected readonly places = computed(() => Array.from({ length: this.awaited() }));
  protected readonly isLow = computed(() => this.size()[1] === 1);
  protected readonly gaugeSize = computed(() => (this.isLow() ? 120 : 125));
}

export const sensorsTile: Tile<SensorParas> = {
  view: SensorsTile,
  source: {
    group: 1,
    resources: sensorsOf,
    item: ({ description, Enabled }) => ({ subName: description, visible: Enabled }),
    // All sensors of a type have its name and a number.
    category: ({ sensorType, name }) => ({ order: sensorType, title: name.replace(/ \d+$/, '') }),
  },
};
