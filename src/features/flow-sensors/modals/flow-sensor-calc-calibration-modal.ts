/*
 * Works out the calibration from the sensor's model and, in a bypass, the percentage of water that
 * passes the sensor. The form edits one signal, the result is computed from it as soon as the form
 * is valid, and the same value is shown in the last row and returned on closing. Saving it is left
 * to whoever opened the modal.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { limitsOf, NumberRow, RowGroup, SelectRow, shownIf, ToggleRow, ValueRow, within } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';

/** The flow that each sensor model is made for, and the millilitres that one of its pulses stands for. */
const MODELS = [
  { flow: 2000, amountPerPulse: 1.4 },
  { flow: 5000, amountPerPulse: 6.22 },
  { flow: 9000, amountPerPulse: 12.4 },
] as const;

/**
 * `model` is a position in `MODELS`, not a flow. `bypassAmount` counts only while `bypassMode` is
 * on, and is null when there is no number.
 */
interface Setup {
  model: number;
  bypassMode: boolean;
  /** Percent. */
  bypassAmount: number | null;
}

/** How much water a pulse stands for, by the sensor's model and the share of the water that flows through it. */
export const amountPerPulse = ({ model, bypassMode, bypassAmount }: Setup): number =>
  Math.round((100 * MODELS[model]!.amountPerPulse) / (bypassMode ? bypassAmount! / 100 : 1)) / 100;

/** Works out the calibration of a flow sensor, and ends with it. */
@Component({
  selector: 'app-flow-sensor-calc-calibration-modal',
  imports: [ModalFrame, NumberRow, RowGroup, SelectRow, ToggleRow, TranslatePipe, ValueRow],
  template: `
    <app-modal-frame
      [heading]="'FLOWSENSORS.MODAL_CALC_CALIBRATION.TITLE' | translate"
      [ready]="form().valid()"
      (done)="save()"
    >
      <div class="page">
        <app-row-group>
          <app-select-row label="FLOWSENSORS.MODAL_CALC_CALIBRATION.MODEL" [field]="form.model" [choices]="models" />
          <app-toggle-row label="FLOWSENSORS.MODAL_CALC_CALIBRATION.BYPASS" [field]="form.bypassMode" />
          <app-number-row
            label="FLOWSENSORS.MODAL_CALC_CALIBRATION.BYPASS_AMOUNT"
            [unit]="{ text: '%', decimals: 0, whole: true }"
            [field]="form.bypassAmount"
          />
          <app-value-row
            label="FLOWSENSORS.MODAL_CALC_CALIBRATION.RESULT"
            [unit]="{ text: 'FLOWSENSORS.CALIBRATION_UNIT', decimals: 2 }"
            [value]="amount() ?? '–'"
          />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
})
export class FlowSensorCalcCalibrationModalPage {
  /**
   * Only a type, in millilitres a pulse; `declare` creates no field.
   */
  declare readonly result?: number;

  private readonly modals = inject(Modals);
  private readonly limits = getValidationParas(inject(DEVICE)).flowSensor;
  /**
   * Translated once, when the modal is made, and needed by `models` below, so it has to be
   * initialised first.
   */
  private readonly litres = inject(TranslateService).instant('FLOWSENSORS.UNIT_LPH');
  /**
   * The choice's value is the index of its row, which `amountPerPulse()` uses to look the model up
   * again. Reordering `MODELS` therefore keeps both in step.
   */
  protected readonly models = MODELS.map(({ flow }, value) => ({ value, text: `${flow} ${this.litres}` }));

  /**
   * Starts with the smallest model and no bypass, which gives 1.4.
   */
  private readonly setup = signal<Setup>({ model: 0, bypassMode: false, bypassAmount: 100 });
  protected readonly form = form(this.setup, (row) => {
    within(row.bypassAmount, () => limitsOf(this.limits, 'bypassAmount'));
    // The percentage is asked for only in a bypass, as the formula divides by 1 without one.
    shownIf(row, ({ bypassMode }) => bypassMode, [row.bypassAmount]);
  });
  /**
   * Validity comes first, because the formula takes the percentage as given: null would count as 0
   * and make the division infinite. Until the form is valid the row shows a dash. The model for
   * 5000 litres with 50 % gives 6.22 / 0.5, so 12.44.
   */
  protected readonly amount = computed(() => (this.form().valid() ? amountPerPulse(this.setup()) : undefined));

  protected save(): void {
    // `amount()` is defined whenever this check passes, as it rests on the same validity.
    if (this.form().valid()) void this.modals.close(this.amount());
  }
}
