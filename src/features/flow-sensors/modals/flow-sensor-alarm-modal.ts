/*
 * Edits the alarm settings of one flow sensor in a modal. The three settings are copied out of the
 * input into a signal of their own, the form writes to that copy, and closing hands the copy back
 * as the result. The modal itself writes nothing to the device.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { limitsOf, countedChoices, NumberRow, RowGroup, SelectRow, within } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { FLOW_SENSORS, type FlowSensorPara } from '../flow-sensor-codes';
import { flowUnit } from '../flow-unit';

export type FlowAlarm = Pick<FlowSensorPara, 'alarmThreshold' | 'offAtMaintenance' | 'offAtFeedpause'>;

/**
 * Four of each, counted from 0, to match the four bits that `FLOWSENSOR1_PROPS` has for
 * maintenances and for feed pauses.
 */
const FOUR = countedChoices([0, 1, 2, 3]);

/** When a flow sensor raises its alarm. Ends with the edited settings, which the page then saves. */
@Component({
  selector: 'app-flow-sensor-alarm-modal',
  imports: [ModalFrame, NumberRow, RowGroup, SelectRow, TranslatePipe],
  template: `
    <app-modal-frame
      [heading]="'FLOWSENSORS.MODAL_ALARM_SETTINGS.TITLE' | translate"
      [ready]="form().dirty() && form().valid()"
      (done)="save()"
    >
      <div class="page">
        <p>{{ 'FLOWSENSORS.MODAL_ALARM_SETTINGS.DESCRIPTION' | translate }}</p>
        <app-row-group>
          <app-number-row
            label="FLOWSENSORS.MODAL_ALARM_SETTINGS.ALARM"
            [unit]="unit()"
            [field]="form.alarmThreshold"
          />
          <app-select-row
            multiple
            label="FLOWSENSORS.MODAL_ALARM_SETTINGS.OFF_AT_MAINTENANCE"
            [field]="form.offAtMaintenance"
            [choices]="FOUR"
          />
          <app-select-row
            multiple
            label="FLOWSENSORS.MODAL_ALARM_SETTINGS.OFF_AT_FEEDPAUSE"
            [field]="form.offAtFeedpause"
            [choices]="FOUR"
          />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
})
export class FlowSensorAlarmModalPage {
  /**
   * `declare` gives the result's type without creating a field at run time; the value itself
   * travels through `modals.close()`.
   */
  declare readonly result?: FlowAlarm;
  readonly flowSensor = input<FlowSensorPara>(FLOW_SENSORS.empty);

  protected readonly FOUR = FOUR;
  private readonly modals = inject(Modals);
  private readonly limits = getValidationParas(inject(DEVICE)).flowSensor;
  /**
   * Writable, but made anew from the input whenever that changes, which drops edits made until
   * then. The caller's sensor stays as it was.
   */
  private readonly alarm = linkedSignal((): FlowAlarm => {
    const { alarmThreshold, offAtMaintenance, offAtFeedpause } = this.flowSensor();
    return { alarmThreshold, offAtMaintenance, offAtFeedpause };
  });
  protected readonly form = form(this.alarm, (row) => within(row.alarmThreshold, () => limitsOf(this.limits, 'alarm')));
  /**
   * Taken from the sensor, not from the copy, which has no unit: it can't be changed here.
   */
  protected readonly unit = computed(() => flowUnit(this.flowSensor()));

  protected save(): void {
    // The same condition as `ready` in the template, checked again so that a `done` event can't
    // close the modal with unchanged or invalid settings.
    if (this.form().dirty() && this.form().valid()) void this.modals.close(this.alarm());
  }
}
