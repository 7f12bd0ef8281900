import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Tile } from '@app/feature/tile-kind';
import { DEVICE } from '@app/services/current-device';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import type { LirraKQEnergyOptionsPara } from '../energy-codes';
import { energyOptionsOf, hasFan } from '../energy.provider';

/** How warm a luminaire is, and how fast its fan turns. */
@Component({
  selector: 'app-energy-options-tile',
  imports: [LocaleNumberPipe, TranslatePipe],
  template: `
    @for (options of records(); track $index) {
      <dl>
        <dt>{{ 'ENERGY_OPTIONS.TEMPERATURE' | translate }}</dt>
        <dd>
          <span class="figure">{{
            options.actHeatsinkTemp === null ? '---' : (options.actHeatsinkTemp | localeNumber: 1)
          }}</span>
          <span class="unit"> {{ 'ENERGY_OPTIONS.ACTUAL_TEMP_UNIT' | translate }}</span>
        </dd>
        @if (hasFan) {
          <dt>{{ 'ENERGY_OPTIONS.FAN' | translate }}</dt>
          <dd>
            <span class="figure">{{ options.actFanSpeed ?? '---' }}</span>
            <span class="unit"> %</span>
          </dd>
        }
      </dl>
    }
  `,
  host: { class: 'tile-figures' },
})
export class EnergyOptionsTile {
  readonly records = input<readonly LirraKQEnergyOptionsPara[]>([]);
  protected readonly hasFan = hasFan(inject(DEVICE));
}

export const energyOptionsTile: Tile<LirraKQEnergyOptionsPara> = {
  view: EnergyOptionsTile,
  source: { group: 2, every: 2000, resources: energyOptionsOf },
};
