import { Component, inject } from '@angular/core';
import { ChoiceRows, NumberRow, RowGroup, SelectRow, TimeRow } from '@app/forms';
import { AnalyserTabsProvider } from '../analyser-tabs.provider';

/** When an analyser measures by itself. */
@Component({
  selector: 'app-schedule-rows',
  imports: [ChoiceRows, NumberRow, RowGroup, SelectRow, TimeRow],
  template: `
    <app-row-group heading="WARDEN.GENERAL.GROUPS.SCHEDULE">
      <app-choice-rows label="WARDEN.GENERAL.TIMER_MODE" [field]="form.automeasurementMode" [choices]="modes" />
      <app-number-row label="WARDEN.GENERAL.MEASUREMENTS_PER_DAY" [field]="form.measPerDay" />
      <app-time-row label="WARDEN.GENERAL.ALWAYS_MEASURE_AT" [field]="form.syncTime" />
      <app-select-row label="WARDEN.GENERAL.TIMER" [field]="form.automeasurementTimer" [choices]="tabs.timers()" />
    </app-row-group>
  `,
})
export class ScheduleRows {
  protected readonly tabs = inject(AnalyserTabsProvider);
  protected readonly form = this.tabs.settings;
  protected readonly modes = [
    { value: false, text: 'WARDEN.GENERAL.MEASUREMENTS_PER_DAY' },
    { value: true, text: 'WARDEN.GENERAL.TIMER' },
  ];
}
