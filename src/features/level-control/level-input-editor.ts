import { inject, Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordsEditor } from '@app/feature/device-record-editor';
import { limitsOf, RecordEditor, wholeNumber, within } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { EMPTY_LEVEL_INPUT, type LevelInputPara } from './level-model';
import { levelInputsOf } from './level.provider';

/** One level input of the page. */
class LevelInputRow extends RecordEditor<LevelInputPara> {
  private readonly limits = getValidationParas(inject(DEVICE)).level;
  readonly form = this.formFor(
    schema<LevelInputPara>((row) => {
      within(row.ReactDuration, () => limitsOf(this.limits, 'reactDuration'));
      wholeNumber(row.ReactDuration);
    }),
  );
}

/** The level inputs of a device, eight on a page. */
@Injectable()
export class LevelInputEditor extends DeviceRecordsEditor<LevelInputPara, LevelInputRow> {
  constructor() {
    super(levelInputsOf, 8);
  }

  protected override newRow = () => new LevelInputRow(EMPTY_LEVEL_INPUT);
}
