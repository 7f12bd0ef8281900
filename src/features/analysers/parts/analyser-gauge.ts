import { Component, computed, input, numberAttribute } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { GaugeComponent } from '@app/widgets/gauge';
import { thresholdsOf } from '@app/widgets/good-range';
import type { AnalyserValue } from '../analyser-model';

/** A value that an analyser has measured, on its scale. */
@Component({
  selector: 'app-analyser-gauge',
  imports: [GaugeComponent, TranslatePipe],
  template: `
    <arc-gauge
      [size]="size()"
      [label]="label() | translate"
      [topic]="measured().name | translate"
      [min]="measured().min"
      [max]="measured().max"
      [thresholds]="thresholds()"
      [numberFormat]="'1.' + measured().decimals + '-' + measured().decimals"
      [value]="measured().value"
      [displayValue]="measured().value ?? '---'"
      [append]="measured().unit"
      [animate]="false"
    />
  `,
})
export class AnalyserGauge {
  readonly measured = input.required<AnalyserValue>();
  readonly size = input(120, { transform: numberAttribute });
  /** A text's key. */
  readonly label = input('');
  protected readonly thresholds = computed(() => {
    const { good, min } = this.measured();
    return good ? thresholdsOf(good, min) : {};
  });
}
