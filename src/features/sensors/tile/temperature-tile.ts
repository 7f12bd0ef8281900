import { Component, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { TileInputs } from '@app/feature/tile-kind';
import { SensorGauge } from '../sensor-gauge';
import type { SensorParas } from '../sensor-model';

/** The temperature that a dosing pump measures. */
@Component({
  selector: 'app-temperature-tile',
  imports: [SensorGauge],
  template: `
    @for (sensor of records(); track sensor.resourceIndex) {
      <button type="button" (click)="show()"><app-sensor-gauge size="120" [sensor]="sensor" /></button>
    }
  `,
  styles: `
    :host {
      display: grid;
      place-items: center;
    }
    button {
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

  protected show(): void {
    this.open()({ sensorIndex: 0, sensorName: this.translate.instant('DASHBOARD.TILES.TEMPERATURE') });
  }
}
