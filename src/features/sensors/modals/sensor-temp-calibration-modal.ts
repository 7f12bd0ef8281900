import { Component, inject, input, linkedSignal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { NumberRow, RowGroup, wholeNumber, within } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';

/** What the converter delivers at both calibration points of a temperature sensor. Ends with the edited readings. */
@Component({
  selector: 'app-sensor-temp-calibration-modal',
  imports: [ModalFrame, NumberRow, RowGroup, TranslatePipe],
  template: `
    <app-modal-frame
      typing
      action="SENSORS.VIEW_DETAILS.MODAL_TEMP_CALIBRATION.CALIBRATE_NOW"
      [heading]="'SENSORS.VIEW_DETAILS.MODAL_TEMP_CALIBRATION.TITLE' | translate"
      [ready]="form().dirty() && form().valid()"
      (done)="save()"
    >
      <div class="page">
        <p>{{ 'SENSORS.VIEW_DETAILS.MODAL_TEMP_CALIBRATION.DESCRIPTION' | translate }}</p>
        <app-row-group>
          <app-number-row label="SENSORS.VIEW_DETAILS.MODAL_TEMP_CALIBRATION.ADC1" [field]="form.ADC1" />
          <app-number-row label="SENSORS.VIEW_DETAILS.MODAL_TEMP_CALIBRATION.ADC2" [field]="form.ADC2" />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
})
export class SensorTempCalibrationModal {
  declare readonly result?: { ADC1: number; ADC2: number };
  readonly ADC1 = input<number | null>(null);
  readonly ADC2 = input<number | null>(null);
  readonly limits = input({ min: 0, max: 4095 });

  private readonly modals = inject(Modals);
  private readonly readings = linkedSignal(() => ({ ADC1: this.ADC1(), ADC2: this.ADC2() }));
  protected readonly form = form(this.readings, (row) => {
    for (const reading of [row.ADC1, row.ADC2]) {
      within(reading, this.limits);
      wholeNumber(reading);
    }
  });

  protected save(): void {
    if (this.form().dirty() && this.form().valid()) void this.modals.close(this.readings());
  }
}
