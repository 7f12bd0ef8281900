import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { DosingPumpPara } from './dosing-pump-model';
import { containerAmounts, PumpLevel } from './pump-level';

/** A dosing pump with its container, in the list or on the board. What stands in it has its place beside the level. */
@Component({
  selector: 'app-pump-row',
  imports: [PumpLevel, TranslatePipe],
  template: `
    <button type="button" (click)="details.emit()">
      <span>
        <strong class="numbered">{{ 'DOSAGE.DOSING_PUMP' | translate }} {{ pump().resourceIndex + 1 }}</strong>
        <span class="given">{{ pump().description }}</span>
      </span>
      <span class="amounts">
        @if (pump().fillLevelMonitoringDisabled) {
          {{ 'DOSAGE.NOT_MONITORED' | translate }}
        } @else {
          <span>{{ 'DOSAGE.CAPACITY' | translate }}: {{ amount(pump(), 'capacity') }}</span>
          <span>
            {{ 'DOSAGE.FILL_LEVEL' | translate }}:
            <span class="figure">{{ amount(pump(), 'fillLevel') }}</span>
          </span>
        }
      </span>
    </button>
    <div>
      <ng-content />
      @if (!pump().fillLevelMonitoringDisabled) {
        <app-pump-level [pump]="pump()" />
      }
    </div>
  `,
  styleUrl: './pump-row.css',
})
export class PumpRow {
  readonly pump = input.required<DosingPumpPara>();
  readonly details = output();
  protected readonly amount = containerAmounts();
}
