/*
 * Edits one planned storm in a form of its own and closes with a list that replaces the old entry.
 * Finishing closes with one storm, deleting with none; `ThunderstormTabsProvider.editTime` splices
 * either into its copy. The start is minutes after midnight outside and a time text inside,
 * converted by `timeText` on the way in and `minutesOf` on the way out. The button for finishing
 * needs a form that is both valid and changed.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { form, schema } from '@angular/forms/signals';
import { limitsOf, minutesOf, NumberRow, RowGroup, timeText, wholeNumber, within } from '@app/forms';
import { WheelsRow } from '@app/forms/wheels-row';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { EntryFrame } from '@app/widgets/entry-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { UNITS } from '../units';
import type { ThunderstormTime } from './thunderstorm-codes';

const TEXTS = 'THUNDERSTORM.VIEW_THUNDERSTORM_PLAN.MODAL_ADD_EDIT';
/**
 * In minutes after midnight, 720: where the wheels stand for a new storm.
 */
const NOON = 12 * 60;

interface TimeEdit {
  startTime: string;
  duration: number | null;
}

/** Plans a thunderstorm, or edits or deletes one. Ends with what takes its place: nothing for a deleted one. */
@Component({
  selector: 'app-thunderstorm-time-modal',
  imports: [EntryFrame, NumberRow, RowGroup, WheelsRow],
  template: `
    <app-entry-frame
      [texts]="TEXTS"
      [isNew]="!entry()"
      [ready]="form().valid() && form().dirty()"
      (done)="modals.close([edited()])"
      (deleted)="modals.close([])"
    >
      <div class="page">
        <app-row-group>
          <app-wheels-row [label]="TEXTS + '.THUNDERSTORM_TIME'" [field]="form.startTime" />
        </app-row-group>
        <app-row-group>
          <app-number-row [label]="TEXTS + '.DURATION'" [unit]="unit" [field]="form.duration" />
        </app-row-group>
      </div>
    </app-entry-frame>
  `,
  styles: `
    app-row-group + app-row-group {
      margin-top: var(--app-gap);
    }
  `,
  host: { class: 'sheet' },
})
export class ThunderstormTimeModalPage {
  /**
   * Only a type: `declare` creates no property at run time. It says what `modals.close` is given.
   */
  declare readonly result?: readonly ThunderstormTime[];
  /** Without it a new one is planned. */
  readonly entry = input<ThunderstormTime>();

  protected readonly TEXTS = TEXTS;
  protected readonly unit = UNITS.storm;
  protected readonly modals = inject(Modals);
  private readonly limits = getValidationParas(inject(DEVICE)).thunderstorm;

  /**
   * Filled again from `entry` whenever that input changes, yet writable, so the form can edit it
   * in between. The entry itself is left as it is, and leaving the modal needs no undoing.
   */
  private readonly time = linkedSignal<TimeEdit>(() => {
    // The defaults apply to a missing entry as a whole: a new storm starts at noon and has no
    // duration yet.
    const { start = NOON, duration = null } = this.entry() ?? {};
    return { startTime: timeText(start), duration };
  });
  protected readonly form = form(
    this.time,
    schema((row) => {
      within(row.duration, () => limitsOf(this.limits, 'duration'));
      wholeNumber(row.duration);
    }),
  );

  /**
   * Reads the signal behind the form, where the form's edits end up. 12:30 becomes a start of 750.
   * The 0 only stands in for a missing duration, which the type doesn't allow.
   */
  protected edited(): ThunderstormTime {
    const { startTime, duration } = this.time();
    return { start: minutesOf(startTime), duration: duration ?? 0 };
  }
}
