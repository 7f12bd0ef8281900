import { Component, inject, input, linkedSignal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { type Choice, ChoiceRows } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';
import { SensorType } from '@core/model/sensor-type';

const TEXTS = 'SENSORS.VIEW_DETAILS.MODAL_CHANGE_MEAS_RANGE';

const CHOICES: Choice<SensorType>[] = [
  { value: SensorType.CONDUCTANCE_S, text: `${TEXTS}.COND_S` },
  { value: SensorType.CONDUCTANCE_F, text: `${TEXTS}.COND_F` },
  { value: SensorType.PH, text: `${TEXTS}.PH` },
  { value: SensorType.REDOX, text: `${TEXTS}.REDOX` },
];

/** What an input of the device measures. Ends with the type that the user has chosen. */
@Component({
  selector: 'app-sensor-change-meas-range-modal',
  imports: [ChoiceRows, ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame
      action="SHARED.BUTTONS.SAVE"
      [heading]="'SENSORS.VIEW_DETAILS.MODAL_CHANGE_MEAS_RANGE.TITLE' | translate"
      [ready]="form().dirty()"
      (done)="modals.close(chosen().type)"
    >
      <div class="page">
        <p>{{ 'SENSORS.VIEW_DETAILS.MODAL_CHANGE_MEAS_RANGE.DESCRIPTION' | translate }}</p>
        <app-choice-rows
          label="SENSORS.VIEW_DETAILS.MODAL_CHANGE_MEAS_RANGE.TITLE"
          [field]="form.type"
          [choices]="choices()"
        />
      </div>
    </app-modal-frame>
  `,
})
export class SensorChangeMeasRangeModal {
  declare readonly result?: SensorType;
  readonly currentType = input(SensorType.NONE);
  readonly types = input<readonly SensorType[]>([]);

  protected readonly modals = inject(Modals);
  protected readonly chosen = linkedSignal(() => ({ type: this.currentType() }));
  protected readonly form = form(this.chosen);
  protected readonly choices = () => CHOICES.filter(({ value }) => this.types().includes(value));
}
