/*
 * Builds the form for one stirrer and ties its fields to the limits and abilities of the device.
 * The base class gets stirrersOf to reach the records, and the schema decides what is checked,
 * shown and editable.
 */
import { Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { deviceText, editableIf, type Limits, limitsOf, shownIf, wholeNumber, within } from '@app/forms';
import { isDosingPump } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { ActivatedBy, type StirrerPara } from './stirrer-codes';
import { stirrersOf } from './stirrer.provider';

/** The stirrer that a page edits. */
@Injectable()
export class StirrerEditor extends DeviceRecordEditor<StirrerPara> {
  private readonly limits = getValidationParas(this.device).stirrer;

  readonly form = this.formFor(
    schema<StirrerPara>((row) => {
      deviceText(row.description, () => this.limits.descriptionMaxLength);
      for (const [field, name] of [
        [row.leadTime, 'leadTime'],
        [row.cyclesDuration, 'cyclesDuration'],
        [row.CyclesPerDay, 'cyclesPerDay'],
      ] as const) {
        within(field, () => limitsOf(this.limits, name));
        wholeNumber(field);
      }
      // The description is left out for a dosing pump, the model for firmware that doesn't support
      // it.
      shownIf(row, () => !isDosingPump(this.device), [row.description]);
      shownIf(row, () => supports(this.device, 'stirrer', 'stirrerModelMinFirmware'), [row.Model]);
      // Without a pump or switch channel the index has no meaning, and the table reads it as 0.
      editableIf(row, ({ activatedBy }) => activatedBy !== ActivatedBy.Nothing, [row.assignedIndex]);
    }),
  );

  readonly speeds = numbersWithin(limitsOf(this.limits, 'speed'));

  constructor() {
    super(stirrersOf);
  }
}

/**
 * Both ends count: 1 to 10 gives ten numbers. The class can use this although it stands below, as
 * its fields are set only when an editor is created.
 */
const numbersWithin = ({ min, max }: Limits): number[] => Array.from({ length: max - min + 1 }, (_, i) => min + i);
