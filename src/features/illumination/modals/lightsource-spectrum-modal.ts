import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalFrame } from '@app/widgets/modal-frame';
import { SpectrumChart } from '@app/widgets/spectrum-chart';
import { getLightbarColorNameKeyFromColorCode } from '@core/model/light-colors';
import type { ApiLightsource } from '@core/model/light-spectrum';
import { lightOfSource } from '../light-sources.provider';

const NONE: ApiLightsource = { ID: 0, name: '', ColorCode: -1, spectrum: [] };

/** The spectrum and the colour temperature of one light source. */
@Component({
  selector: 'app-lightsource-spectrum-modal',
  imports: [ModalFrame, SpectrumChart, TranslatePipe],
  template: `
    <app-modal-frame
      action=""
      [heading]="lightSource().name + (shortNameKey() && ' (' + (shortNameKey() | translate) + ')')"
    >
      <div class="page"><app-spectrum-chart [mix]="mix()" /></div>
    </app-modal-frame>
  `,
  styles: 'app-spectrum-chart { height: 300px; }',
  host: { class: 'sheet' },
})
export class LightsourceSpectrumModal {
  readonly lightSource = input(NONE);

  protected readonly shortNameKey = computed(() => getLightbarColorNameKeyFromColorCode(this.lightSource().ColorCode));
  protected readonly mix = computed(() => [{ light: lightOfSource(this.lightSource()), watts: 1, brightness: 100 }]);
}
