import { Component, inject, input } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { SensorGauge } from '../sensor-gauge';
import type { SensorParas } from '../sensor-model';
import { temperatureSource } from './temperature-source';

/** The temperature that a dosing pump measures. */
@Component({
  selector: 'app-temperature-tile',
  imports: [SensorGauge, TranslatePipe],
  template: `
    @for (sensor of records(); track sensor.resourceIndex) {
      <button type="button" (click)="show()">
        <span class="spoken">{{ title | translate }}</span>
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
  private readonly translate = inject(TranslateService);
  protected readonly title = 'DASHBOARD.TILES.TEMPERATURE';

  protected show(): void {
    this.open()({ sensorIndex: 0, sensorName: this.translate.instant(this.title) });
  }
}

export const temperatureTile: Tile = { view: TemperatureTile, source: temperatureSource };
