import { computed, inject, Injectable } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { type Told, wholeNumber, within } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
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
    wholeNumber(row.ChangeTime);
  });
  readonly design = this.formOfTold(() => undefined);

  readonly segments = computed(() => [
    {
      value: 'general',
      text: 'MEDRIX_TOUCH.VIEW_GENERAL.TITLE',
      icon: 'settings-outline',
      ...this.marksOf(this.general),
    },
    {
      value: 'design',
      text: 'MEDRIX_TOUCH.VIEW_DESIGN.TITLE',
      icon: 'color-palette-outline',
      ...this.marksOf(this.design),
    },
  ]);

  constructor() {
    super(controlPadOf(inject(DEVICE)));
  }

  private marksOf(form: FieldTree<Told<QuarvControlPadPara>>) {
    return this.stateOf(form as unknown as FieldTree<QuarvControlPadPara>);
  }
}
