import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { SensorGauge } from '../sensor-gauge';
import type { SensorParas } from '../sensor-model';
import { isSensorInAlarm } from '../sensor-scale';
import { sensorsOf } from '../sensor.provider';

/** The temperature that a dosing pump measures. */
@Component({
  selector: 'app-temperature-tile',
  imports: [SensorGauge, TranslatePipe],
  template: `
    @for (sensor of records(); track sensor.resourceIndex) {
      <button type="button" (click)="open()(sensor)">
        <span class="spoken">{{ 'DASHBOARD.TILES.TEMPERATURE' | translate }}</span>
        <app-sensor-gauge size="120" [sensor]="sensor" />
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: 1 1 0;
      justify-items: center;
      /* Below the unit the gauge is empty. */
      overflow: hidden;
    }
    button {
      position: relative;
      padding: 0;
      background: none;
      color: inherit;
    }
  `,
})
export class TemperatureTile {
  readonly records = input<readonly SensorParas[]>([]);
  readonly open = input.required<TileInputs<SensorParas>['open']>();
}

export const temperatureTile: Tile<SensorParas> = {
  view: TemperatureTile,
  source: { group: 1, resources: sensorsOf, isInAlarm: isSensorInAlarm },
};
