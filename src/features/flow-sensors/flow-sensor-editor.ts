/*
 * Lets all flow sensors of a device be edited on one page. The editor gets its records through
 * `flowSensorsOf` and makes a row for each, and a row sets up the form with limits that depend on
 * the device.
 */
import { computed, inject, Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordsEditor } from '@app/feature/device-record-editor';
import { deviceText, limitsOf, RecordEditor, shownIf, within } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { FLOW_SENSORS, type FlowSensorPara, knowsUnits } from './flow-sensor-codes';
import { flowSensorsOf } from './flow-sensor.provider';
import { flowUnit } from './flow-unit';

/** One flow sensor of the page. */
export class FlowSensorRow extends RecordEditor<FlowSensorPara> {
  private readonly device = inject(DEVICE);
  /**
   * Fields are initialised from top to bottom, so `device` has to stand above this, and both above
   * the form that uses them.
   */
  private readonly limits = getValidationParas(this.device).flowSensor;

  readonly unit = computed(() => flowUnit(this.copy()));
  readonly form = this.formFor(
    schema<FlowSensorPara>((row) => {
      within(row.nominalValue, () => limitsOf(this.limits, 'nominalValue'));
      within(row.alarmThreshold, () => limitsOf(this.limits, 'alarm'));
      // The step of 0.01 fits the two decimals with which `FLOW_SENSORS` describes this value.
      within(row.amountPerPulse, () => ({ ...limitsOf(this.limits, 'calibration'), step: 0.01 }));
      deviceText(row.description, () => this.limits.descriptionMaxLength);
      // Firmware that doesn't know units gets no choice of gallons.
      shownIf(row, () => knowsUnits(this.device), [row.unitIsGPH]);
    }),
  );
}

/** The flow sensors of a controller, all on one page. */
@Injectable()
export class FlowSensorEditor extends DeviceRecordsEditor<FlowSensorPara, FlowSensorRow> {
  constructor() {
    super(flowSensorsOf);
  }

  protected override newRow = () => new FlowSensorRow(FLOW_SENSORS.empty);
}
