import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, required, schema } from '@angular/forms/signals';
import { limitsOf, minutesOf, RowGroup, shownIf, SliderRow, timeText, within } from '@app/forms';
import { WheelsRow } from '@app/forms/wheels-row';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { EntryFrame } from '@app/widgets/entry-frame';
import { isLuminaire } from '@core/model/family';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { DayEntry } from '../illumination-times';

const NOON = 12 * 60;

interface TimeEdit {
  startTime: string;
  endTime: string;
  brightness: number | null;
}

/** Adds an entry to a channel's day, or edits or deletes one. Ends with what takes its place: nothing for a deleted one. */
@Component({
  selector: 'app-illumination-time-modal',
  imports: [EntryFrame, RowGroup, SliderRow, WheelsRow],
  template: `
    <app-entry-frame
      texts="ILLUMINATION.VIEW_DETAILS.MODAL_ADD_EDIT"
      [variant]="dimmable() ? '_DIMMABLE' : '_NOT_DIMMABLE'"
      [isNew]="isNew()"
      [ready]="form().valid() && (form().dirty() || isComplete())"
      (done)="modals.close([edited()])"
      (deleted)="modals.close([])"
    >
      <div class="page">
        <app-row-group>
          <app-wheels-row [label]="COLUMNS + (dimmable() ? 'TIME' : 'STARTTIME')" [field]="form.startTime" />
          <app-wheels-row [label]="COLUMNS + 'ENDTIME'" [field]="form.endTime" />
        </app-row-group>
        <app-row-group>
          <app-slider-row
            light
            label="ILLUMINATION.VIEW_DETAILS.BRIGHTNESS"
            [unit]="percent"
            [field]="form.brightness"
          />
        </app-row-group>
      </div>
    </app-entry-frame>
  `,
  host: { class: 'sheet' },
})
export class IlluminationTimeModal {
  declare readonly result?: readonly DayEntry[];
  readonly isNew = input(true);
  /** Of a new one what is proposed. */
  readonly entry = input<DayEntry>();
  readonly dimmable = input(true);

  protected readonly COLUMNS = 'ILLUMINATION.VIEW_DETAILS.TABLE_ILLUMINATION_TIMES.';
  protected readonly modals = inject(Modals);
  private readonly device = inject(DEVICE);

  /** Luminaires are set in tenths. */
  private readonly isFine = isLuminaire(this.device);
  protected readonly percent = { text: '%', ...(this.isFine && { decimals: 1 }) };

  /** A new one may be taken as it is proposed, but for one that would end as it begins. */
  protected readonly isComplete = computed(() => this.isNew() && this.dimmable());

  private readonly time = linkedSignal<TimeEdit>(() => {
    const { start = NOON, end, brightness = 0 } = this.entry() ?? {};
    return { startTime: timeText(start), endTime: timeText(end ?? start), brightness };
  });

  protected readonly form = form(
    this.time,
    schema((row) => {
      const limits = limitsOf(getValidationParas(this.device).illumination, 'brightness');
      required(row.startTime);
      required(row.endTime);
      within(row.brightness, () => ({ ...limits, step: this.isFine ? 0.1 : 1 }));
      shownIf(row, () => this.dimmable(), [row.brightness]);
      shownIf(row, () => !this.dimmable(), [row.endTime]);
    }),
  );

  protected edited(): DayEntry {
    const { startTime, endTime, brightness } = this.time();
    const start = minutesOf(startTime);
    if (this.dimmable()) return { start, brightness: brightness ?? 0 };
    // A period that the device holds without an end gets none unasked: the lamp would be on for nearly a day.
    const isOpen = this.entry()?.end === null && !this.form.endTime().dirty();
    return { start, end: isOpen ? null : minutesOf(endTime), brightness: 100 };
  }
}
