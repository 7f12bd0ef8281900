import { Component, inject, input } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { levelState, ProgressBarComponent } from '@app/widgets/progress-bar';
import { containerUnit } from './container-unit';
import type { DosingPumpPara } from './dosing-pump-model';

/** How full a pump's container is, and whether that is well. */
@Component({
  selector: 'app-pump-level',
  imports: [ProgressBarComponent, TranslatePipe],
  template: `
    <progress-bar
      large
      warningFaktor="2"
      [attr.aria-label]="'DOSAGE.FILL_LEVEL' | translate"
      [disabled]="pump().fillLevelMonitoringDisabled"
      [value]="pump().fillLevel"
      [max]="pump().capacity ?? 0"
      [minimum]="pump().FillLevelCountDown ? pump().minimum : null"
      [maximum]="pump().FillLevelCountDown ? null : pump().minimum"
    />
  `,
  styles: `
    :host {
      display: block;
      flex: 1;
      min-width: 0;
    }
  `,
})
export class PumpLevel {
  readonly pump = input.required<DosingPumpPara>();
}

/** The container is as good as empty; where doses fill it, as good as full. */
export function isLevelInAlarm(pump: DosingPumpPara): boolean {
  if (pump.fillLevelMonitoringDisabled) return false;
  const [level, max, threshold] = [pump.fillLevel, pump.capacity, pump.minimum].map((amount) => amount ?? NaN);
  const [minimum, maximum] = pump.FillLevelCountDown ? [threshold!, NaN] : [NaN, threshold!];
  return levelState(level!, { max: max!, minimum, maximum, warning: NaN, warningFaktor: NaN }) === 'alarm';
}

/** Writes what a container holds or has room for, in mL or litres. Made in a field of a component. */
export function containerAmounts(): (pump: DosingPumpPara, what: 'fillLevel' | 'capacity') => string {
  const numbers = inject(LocaleNumberPipe);
  const translate = inject(TranslateService);
  return (pump, what) => {
    const { text, factor = 1 } = containerUnit(pump);
    const amount = pump[what];
    return amount === null ? '---' : numbers.transform(amount * factor) + translate.instant(text);
  };
}
