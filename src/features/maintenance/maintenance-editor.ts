/*
 * Builds the form for the settings of one maintenance, with the limits that its device sets. The
 * fields for a power cut depend on each other: the mode can be edited once a power cut starts the
 * maintenance, and the minutes only if the mode is also the one that ends it after a time.
 */
import { Injectable } from '@angular/core';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { deviceText, editableIf, limitsOf, shownIf, wholeNumber, within } from '@app/forms';
import { Family, isLuminaire } from '@core/model/family';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { MaintenancePara } from './maintenance-model';
import { maintenancesOf } from './maintenance.provider';

/**
 * The PowercutMode for which PowercutTimeout counts.
 */
const AFTER_TIME = 2;

@Injectable()
export class MaintenanceEditor extends DeviceRecordEditor<MaintenancePara> {
  readonly form = this.formOfTold((row) => {
    const { maintenance: limits } = getValidationParas(this.device);
    within(row.duration, () => limitsOf(limits, 'duration'));
    within(row.PowercutTimeout, () => limitsOf(limits, 'powercutTimeout'));
    for (const minutes of [row.duration, row.PowercutTimeout]) wholeNumber(minutes);
    deviceText(row.description, () => limits.descriptionMaxLength);
    shownIf(row, () => this.device.family !== Family.MedrixMini && !isLuminaire(this.device), [row.description]);
    // While the device hasn't told this, it is null, and the mode stays locked.
    editableIf(row, ({ ActivatedDuringPowercut }) => ActivatedDuringPowercut, [row.PowercutMode]);
    editableIf(
      row,
      ({ ActivatedDuringPowercut, PowercutMode }) => ActivatedDuringPowercut && PowercutMode === AFTER_TIME,
      [row.PowercutTimeout],
    );
  });

  constructor() {
    // Hands over the function that makes the resources, not resources of one device.
    super(maintenancesOf);
  }
}
