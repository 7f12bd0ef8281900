import { Component, computed, inject, input, numberAttribute } from '@angular/core';
import { DEVICE } from '@app/services/current-device';
import { GaugeComponent } from '@app/widgets/gauge';
import { readingOf, readingUnit } from './sensor-display';
import type { SensorParas } from './sensor-model';
import { scaleOf } from './sensor-scale';

/** A sensor's reading as a gauge, in lists and on the board. */
@Component({
  selector: 'app-sensor-gauge',
  imports: [GaugeComponent],
  template: `
    <arc-gauge
      thick="8"
      [size]="size()"
      [label]="label()"
      [topic]="sensor().description || sensor().name"
      [min]="scale().min"
      [max]="scale().max"
      [thresholds]="scale().thresholds"
      [verdict]="scale().verdict"
      [numberFormat]="format()"
      [value]="scale().value"
      [displayValue]="reading() ?? '---'"
      [append]="unit().text"
      [disabled]="!sensor().Enabled"
      [animate]="false"
    />
  `,
})
export class SensorGauge {
  readonly sensor = input.required<SensorParas>();
  readonly size = input(125, { transform: numberAttribute });
  readonly label = input('');

  private readonly device = inject(DEVICE);
  protected readonly scale = computed(() => scaleOf(this.sensor(), this.device));
  protected readonly reading = computed(() => readingOf(this.sensor()));
  protected readonly unit = computed(() => readingUnit(this.sensor()));
  protected readonly format = computed(() => `1.${this.unit().decimals}-${this.unit().decimals}`);
}
