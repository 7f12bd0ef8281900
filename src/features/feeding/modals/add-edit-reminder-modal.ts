import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { schema } from '@angular/forms/signals';
import {
  deviceText,
  limitsOf,
  NumberRow,
  RecordEditor,
  RowGroup,
  TextRow,
  ToggleRow,
  ValueRow,
  wholeNumber,
  within,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { EntryFrame } from '@app/widgets/entry-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { REMINDERS, type ReminderPara } from '../reminder-codes';
import type { ReminderEdit } from '../reminder-editor';
import { dateOfDays, makeTextDisplayConform } from '../reminder-text';

/** Adds a reminder, or edits or deletes one. Ends with what changes in it. */
@Component({
  selector: 'app-add-edit-reminder-modal',
  imports: [EntryFrame, LocaleDateFormatPipe, NumberRow, RowGroup, TextRow, ToggleRow, ValueRow],
  template: `
    <app-entry-frame
      typing
      texts="REMINDER.MODAL_ADD_EDIT"
      [isNew]="isNew()"
      [ready]="isReady()"
      (done)="modals.close(edited())"
      (deleted)="modals.close({ nextDate: null })"
    >
      <div class="page">
        <app-row-group>
          <app-text-row label="REMINDER.TEXT" [field]="form.text" (focusout)="replaceSpecialChars()" />
          <app-number-row label="SHARED.SEGMENT_DAYMODE.INTERVAL" unit="SHARED.DAY.PLURAL" [field]="form.days" />
          <app-toggle-row label="REMINDER.MODAL_ADD_EDIT.REPEAT" [field]="form.repeat" />
          <app-value-row label="REMINDER.NEXT_DATE" [value]="(date() | localeDateFormat: 'L') || null" />
        </app-row-group>
      </div>
    </app-entry-frame>
  `,
})
export class AddEditReminderModalPage implements OnInit {
  declare readonly result?: ReminderEdit;
  /** Without a date for a new one. */
  readonly reminder = input<ReminderPara>(REMINDERS.empty);
  /** The device's date: the days count from it. */
  readonly today = input(0);

  protected readonly modals = inject(Modals);
  private readonly limits = getValidationParas(inject(DEVICE)).reminder;
  private readonly editor = new RecordEditor(REMINDERS.empty);
  protected readonly form = this.editor.formFor(
    schema<ReminderPara>((row) => {
      within(row.days, () => limitsOf(this.limits, 'interval'));
      wholeNumber(row.days);
      deviceText(row.text, () => this.limits.textMaxLength);
    }),
  );

  protected readonly isNew = computed(() => this.reminder().nextDate === null);
  /** A device may hold a number of days that the app doesn't offer. */
  protected readonly isReady = computed(() =>
    this.isNew() ? this.form().dirty() && this.form().valid() : this.editor.savable(),
  );
  private readonly nextDate = computed(() => {
    const { days } = this.editor.copy();
    if (days === this.reminder().days && !this.isNew()) return this.reminder().nextDate;
    return days !== null && this.form.days().valid() ? this.today() + days : null;
  });
  protected readonly date = computed(() => dateOfDays(this.nextDate()));

  ngOnInit(): void {
    this.editor.load(this.reminder());
  }

  /** Only when the text is left: until then letters may still be put together. */
  protected replaceSpecialChars(): void {
    const text = this.form.text();
    const shown = makeTextDisplayConform(text.value(), this.limits.textMaxLength);
    if (shown !== text.value()) text.controlValue.set(shown);
  }

  protected edited(): ReminderEdit {
    const { text, repeat, days } = this.editor.copy();
    return { text, repeat, days, nextDate: this.nextDate() };
  }
}
