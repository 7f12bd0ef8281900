import { Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { readBeside } from '@app/feature/read-beside';
import { switchFunctions } from '@app/feature/switch-functions';
import { limitsOf, shownIf, wholeNumber, within } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { getSwitchFunctions } from '@features/switches/switch.provider';
import { isTimed } from './logic-functions';
import type { ProgLogicPara } from './prog-logic-codes';
import { progLogicOf } from './prog-logic.provider';

/** The logic function that a page edits. */
@Injectable()
export class ProgLogicEditor extends DeviceRecordEditor<ProgLogicPara> {
  private readonly limits = getValidationParas(this.device).progLogic;

  /** What its inputs can follow; the sensors among that as soon as they are read. */
  readonly switchFunctions = readBeside(getSwitchFunctions(this.device), switchFunctions(this.device, []));

  readonly form = this.formFor(
    schema<ProgLogicPara>((row) => {
      within(row.Time, () => limitsOf(this.limits, 'time'));
      wholeNumber(row.Time);
      shownIf(row, (logic) => isTimed(logic.Function), [row.Time]);
    }),
  );

  constructor() {
    super(progLogicOf);
  }
}
