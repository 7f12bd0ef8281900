import { Component, inject } from '@angular/core';
import { NumberRow, RowGroup, SelectRow, SettingsForm, TextRow } from '@app/forms';
import { TIMER_SWITCHMODE as MODE } from '../timer-model';
import { TimerTabsProvider } from '../timer-tabs.provider';

const TEXTS: Record<MODE, string> = {
  [MODE.NORMAL]: 'NORMAL',
  [MODE.SHORT]: 'SHORT',
  [MODE.AUTODOSING]: 'DOSING_AUTO',
  [MODE.MANUDOSING]: 'DOSING_MANUAL',
  [MODE.STARTEVENT]: 'EVENT_START',
  [MODE.CYCLIC]: 'CYCLIC',
  [MODE.FEEDER]: 'FEEDER',
};

/** What a timer does at the times of its plan. */
@Component({
  selector: 'app-timer-mode',
  imports: [NumberRow, RowGroup, SelectRow, SettingsForm, TextRow],
  template: `
    <app-settings-form [known]="tabs.known()" [savable]="tabs.savable()" (save)="tabs.writePage()">
      <app-row-group>
        <app-select-row
          label="TIMERS.VIEW_MODE.SWITCHMODE"
          [field]="form.switchMode"
          [choices]="modes"
          [mayChange]="tabs.mayChangeMode"
        />
        <app-text-row label="SHARED.DESCRIPTION" [field]="form.description" />
      </app-row-group>
      @if (tabs.offered.dosing) {
        <app-row-group heading="TIMERS.VIEW_MODE.GROUPS.DOSING">
          <app-number-row
            label="DOSAGE.VIEW_SETTINGS.FLOWRATE.MAX"
            [field]="form.Flowrate"
            [unit]="{ text: 'DOSAGE.VIEW_SETTINGS.FLOWRATE_UNIT', decimals: 1 }"
          />
          <app-number-row label="DOSAGE.VIEW_DOSING_PLAN.DOSAGES_PER_DAY" [field]="form.dosingsPerDay" />
          <app-number-row
            label="DOSAGE.VIEW_DOSING_PLAN.RATE_PER_DOSAGE"
            [field]="form.RatePerDosing"
            [unit]="{ text: 'DOSAGE.UNIT.ML', decimals: 1 }"
          />
        </app-row-group>
      }
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class TimerMode {
  protected readonly tabs = inject(TimerTabsProvider);
  protected readonly form = this.tabs.mode;
  protected readonly modes = this.tabs.offered.modes.map((value) => ({
    value,
    text: `TIMERS.VIEW_MODE.DROPDOWN_SWITCHMODE.${TEXTS[value]}`,
  }));
}
