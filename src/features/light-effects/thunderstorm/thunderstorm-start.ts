/*
 * Pairs a number field for the minutes with a countdown row that starts and stops the storm. The
 * field belongs to a small form of its own, so its value never enters the settings that the pages
 * save. Its value and validity go to the countdown row, and the running state comes back to lock
 * the field.
 */
import { Component, inject, input, signal } from '@angular/core';
import { disabled, form, schema } from '@angular/forms/signals';
import { CountdownRow } from '@app/feature/countdown-row';
import { limitsOf, NumberRow, RowGroup, wholeNumber, within } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { UNITS } from '../units';
import { RunningThunderstorms } from './thunderstorm.provider';

interface Choice {
  minutes: number | null;
}

/** Starts a thunderstorm for so many minutes, and stops it. */
@Component({
  selector: 'app-thunderstorm-start',
  imports: [CountdownRow, NumberRow, RowGroup],
  template: `
    <app-row-group [heading]="heading()">
      <app-number-row
        label="THUNDERSTORM.VIEW_THUNDERSTORM_PLAN.MODAL_ADD_EDIT.DURATION"
        [unit]="unit"
        [field]="form.minutes"
      />
      <app-countdown-row [of]="running" [minutes]="form.minutes().value()" [startable]="form().valid()" />
    </app-row-group>
  `,
  styles: `
    /* The smallest tile has room for one of both: the button says how long too. */
    @container (width < 200px) {
      app-countdown-row {
        order: -1;
      }
    }
  `,
})
export class ThunderstormStart {
  readonly heading = input('');
  private readonly device = inject(DEVICE);
  /**
   * Has to be set before `form`, whose rule for disabling reads it.
   */
  protected readonly running = inject(RunningThunderstorms).of(this.device);
  protected readonly unit = UNITS.storm;
  /** Nothing that a page saves. */
  protected readonly form = form(
    signal<Choice>({ minutes: 5 }),
    schema((row) => {
      // The same `duration` limits hold for a planned storm in `ThunderstormTimeModalPage`.
      within(row.minutes, () => limitsOf(getValidationParas(this.device).thunderstorm, 'duration'));
      wholeNumber(row.minutes);
      // While a storm runs its length can't be changed here; the field opens again once the
      // countdown at index 0 is no longer active.
      disabled(row.minutes, { when: () => this.running.isActive(0) });
    }),
  );
}
