import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { ProgressBarComponent } from '@app/widgets/progress-bar';
import { conditionOf, type IonWardenPara } from './ion-warden-model';

/** How well the sensor still measures. It wears out. */
@Component({
  selector: 'app-sensor-performance',
  imports: [IonIcon, ProgressBarComponent, TranslatePipe],
  template: `
    @if (condition() === 'MEDIUM' || condition() === 'BAD') {
      <ion-icon name="warning" aria-hidden="true" />
    }
    <progress-bar
      small
      [attr.aria-label]="'WARDEN.ION_WARDEN.SENSORPERFORMANCE.TITLE' | translate"
      [value]="percent()"
      [minimum]="bounds()[0]"
      [warning]="bounds()[1]"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex: 0 1 8rem;
      align-items: center;
      gap: var(--app-gap);
    }
    ion-icon {
      flex: none;
      font-size: 20px;
    }
  `,
})
export class SensorPerformance {
  readonly analyser = input.required<IonWardenPara>();
  protected readonly condition = computed(() => conditionOf(this.analyser()));
  protected readonly percent = computed(() => this.analyser().sensorPerformance ?? NaN);
  /** The analyser itself judges its sensor: the bar's thresholds lie where they give it the colour of that. */
  protected readonly bounds = computed(() => {
    const [condition, above] = [this.condition(), this.percent() + 1];
    return condition ? { GOOD: [0, 0], MEDIUM: [1, above], BAD: [above, 0] }[condition] : [NaN, NaN];
  });
}
