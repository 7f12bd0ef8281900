import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { SensorGauge } from '../sensor-gauge';
import type { SensorParas } from '../sensor-model';

/** One sensor in the list. */
@Component({
  selector: 'app-sensor-card',
  imports: [IonIcon, SensorGauge, TranslatePipe],
  template: `
    <button type="button">
      <app-sensor-gauge size="100" [sensor]="sensor()" />
      <div>
        <h2>{{ sensor().name }} {{ sensor().isVirtualSensor ? ('SENSORS.VIRTUAL_SENSOR' | translate) : '' }}</h2>
        @if (sensor().description) {
          <p>{{ sensor().description }}</p>
        }
      </div>
      <ion-icon name="chevron-forward" aria-hidden="true" />
    </button>
  `,
  styleUrl: './sensor-card.css',
})
export class SensorCard {
  readonly sensor = input.required<SensorParas>();
}
