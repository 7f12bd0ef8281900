/*
 * Edits a draft of one pump's settings in a modal and hands it back on closing. The pump comes in
 * as an input, a linked signal holds the draft, and a signal form writes to that draft while its
 * schema ties the fields to the limits of the current device. Done is ready once the form is both
 * changed and valid, and closes the modal with the draft. Nothing is sent to the device here.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { form, schema, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import {
  countedChoices,
  deviceText,
  editableIf,
  limitsOf,
  NumberRow,
  RowGroup,
  SelectRow,
  shownIf,
  TextRow,
  ToggleRow,
  wholeNumber,
  within,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { hasNames } from '../stream-group-codes';
import { type CurrentPump, EMPTY_PUMP, FeedpauseMode } from '../stream-group-model';

/** The settings of one pump. They are saved with its group. */
@Component({
  selector: 'app-stream-group-pump-settings-modal',
  imports: [ModalFrame, NumberRow, RowGroup, SelectRow, TextRow, ToggleRow, TranslatePipe],
  template: `
    <app-modal-frame
      [heading]="('STREAM_GROUPS.MODAL_PUMP_SETTINGS.TITLE' | translate) + ' ' + (pump().resourceIndex + 1)"
      [ready]="form().valid() && form().dirty()"
      (done)="modals.close(edit())"
    >
      <div class="page">
        <app-row-group>
          <app-text-row label="SHARED.DESCRIPTION" [field]="form.description" />
          <app-number-row label="STREAM_GROUPS.TABLE_PUMPS.MINIMUM" unit="%" [field]="form.Min" />
          <app-number-row label="STREAM_GROUPS.TABLE_PUMPS.MAXIMUM" unit="%" [field]="form.Max" />
          <app-number-row label="STREAM_GROUPS.MODAL_PUMP_SETTINGS.AT_NIGHT" unit="%" [field]="form.NightValue" />
          <app-number-row
            label="STREAM_GROUPS.MODAL_PUMP_SETTINGS.AT_THUNDERSTORM"
            unit="%"
            [field]="form.ThunderstormValue"
          />
          <app-toggle-row label="STREAM_GROUPS.MODAL_PUMP_SETTINGS.INACTIVITY_MODE" [field]="form.PumpInactivityMode" />
        </app-row-group>
        <app-row-group heading="STREAM_GROUPS.MODAL_PUMP_SETTINGS.FEEDPAUSE">
          <app-select-row
            label="STREAM_GROUPS.MODAL_PUMP_SETTINGS.FEEDPAUSE_MODE"
            [field]="form.AtFeedPause_Mode"
            [choices]="feedpauseModes"
          />
          <app-select-row
            multiple
            label="STREAM_GROUPS.MODAL_PUMP_SETTINGS.AT_FEEDPAUSE"
            [field]="form.AtFeedPause"
            [choices]="feedpauses"
          />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
})
export class StreamGroupPumpSettingsModal {
  /**
   * Exists for the type checker alone: `declare` creates no property at run time. It says what
   * kind of value the modal closes with.
   */
  declare readonly result?: CurrentPump;
  readonly pump = input<CurrentPump>(EMPTY_PUMP);

  protected readonly modals = inject(Modals);
  /**
   * Must stay above the form, because fields are initialised in order and the schema asks the
   * device while the form is being built.
   */
  private readonly device = inject(DEVICE);

  /**
   * The numbers from 0 that AtFeedPause holds as a list, and that pump-codes packs as bits into
   * the mode word.
   */
  protected readonly feedpauses = countedChoices([0, 1, 2, 3]);
  /**
   * The value of the mode ends the text key, so a new mode needs a translation under its own
   * value.
   */
  protected readonly feedpauseModes = [FeedpauseMode.Uninvolved, FeedpauseMode.Minimum, FeedpauseMode.Off].map(
    (value) => ({ value, text: `STREAM_GROUPS.MODAL_PUMP_SETTINGS.FEEDPAUSE_MODES.${value}` }),
  );

  /**
   * Starts from the pump and starts anew if the input changes. What people type goes into this
   * signal and leaves the input as it was.
   */
  protected readonly edit = linkedSignal(() => this.pump());
  protected readonly form = form(
    this.edit,
    schema((pump) => {
      const limits = getValidationParas(this.device).streamGroups;
      deviceText(pump.description, () => limits.descriptionMaxLength);
      // The same condition guards the description row in pump-codes, so the field is shown just
      // where the device has a place for it.
      shownIf(pump, () => hasNames(this.device), [pump.description]);
      within(pump.Min, () => limitsOf(limits, 'minimum'));
      within(pump.Max, () => limitsOf(limits, 'maximum'));
      within(pump.NightValue, () => limitsOf(limits, 'atNight'));
      within(pump.ThunderstormValue, () => limitsOf(limits, 'atThunderstorm'));
      // The limits alone would let 42.5 through; the percentages have to be whole numbers.
      for (const percent of [pump.Min, pump.Max, pump.NightValue, pump.ThunderstormValue]) wholeNumber(percent);
      // Without a pause the device would forget how the pump reacts.
      validate(pump.AtFeedPause, ({ value }) => (value().length ? undefined : { kind: 'required' }));
      // With Uninvolved the pauses can't be edited. The write in pump-codes then leaves their bits
      // out, whatever the list still holds.
      editableIf(pump, ({ AtFeedPause_Mode: mode }) => mode !== FeedpauseMode.Uninvolved, [pump.AtFeedPause]);
    }),
  );
}
