import { computed, Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { deviceText, editableIf, shownIf, withinTimes } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { hasNames } from './level-codes';
import { changesWater, hasSecondInput, type LevelControlPara, topsOff } from './level-model';
import { levelControlsOf } from './level.provider';

/** The level control that a page edits. */
@Injectable()
export class LevelControlEditor extends DeviceRecordEditor<LevelControlPara> {
  private readonly limits = getValidationParas(this.device).level;

  readonly form = this.formFor(
    schema<LevelControlPara>((row) => {
      const { controlMaxDurationMin: min, controlMaxDurationMax: max } = this.limits;
      withinTimes(row.maxDuration, () => ({ min, max }));
      deviceText(row.description, () => this.limits.descriptionMaxLength);
      shownIf(row, () => hasNames(this.device), [row.description]);
      editableIf(row, topsOff, [row.atoActive, row.ATOTimer]);
      editableIf(row, ({ atoActive }) => !atoActive, [row.ATOTimer]);
      editableIf(row, changesWater, [row.AWCTimer]);
      editableIf(row, hasSecondInput, [row.LevelInput1]);
    }),
  );

  /** Before that no water change begins. */
  readonly mustSaveFirst = computed(
    () =>
      [this.stored, this.copy()].some(changesWater) &&
      this.isEdited('OpMode', 'LevelInput0', 'LevelInput1', 'maxDuration'),
  );

  constructor() {
    super(levelControlsOf);
  }
}
