/*
 * Sets what may be entered for the control pad, which controlPadOf reads and writes. Both tabs
 * work on the one record of this editor, each through its own form.
 */
import { Injectable } from '@angular/core';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { wholeNumber, within } from '@app/forms';
import type { QuarvControlPadPara } from './control-pad-codes';
import { controlPadOf } from './control-pad.provider';

const PERCENT = { min: 0, max: 100 };
const CHANGE_TIME = { min: 1, max: 60 };

/** The control pad that both tabs edit. */
@Injectable()
export class ControlPadTabsProvider extends DeviceRecordEditor<QuarvControlPadPara> {
  readonly general = this.formOfTold((row) => {
    within(row.Bright, () => PERCENT);
    within(row.Dark, () => PERCENT);
    within(row.ChangeTime, () => CHANGE_TIME);
    // The range alone would let 1.5 seconds through.
    wholeNumber(row.ChangeTime);
  });
  readonly design = this.formOfTold(() => undefined);

  constructor() {
    super(controlPadOf);
  }
}
