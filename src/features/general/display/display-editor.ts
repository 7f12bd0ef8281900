/*
 * Edits the settings of a controller's display. The base class keeps the record and its form; this
 * class adds the device's limits to the fields and hands over a ControllerDisplay that knows what
 * can be shown.
 */
import { inject, Injectable } from '@angular/core';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { deviceText, limitsOf, wholeNumber, within } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { DisplayParas } from './display-codes';
import { DisplayItems } from './display-items';
import { ControllerDisplay } from './display.provider';

@Injectable()
export class DisplayEditor extends DeviceRecordEditor<DisplayParas> {
  private readonly limits = getValidationParas(this.device).display;

  readonly form = this.formOfTold((row) => {
    within(row.changeTime, () => limitsOf(this.limits, 'changeTime'));
    wholeNumber(row.changeTime);
    for (const light of [row.bright, row.dark]) within(light, () => limitsOf(this.limits, 'displayBrightness'));
    for (const info of [row.info1, row.info2]) deviceText(info, () => this.limits.infoMaxLength);
  });

  /**
   * The callback calls inject(), so it has to run within an injection context, as it does while
   * the editor is being constructed.
   */
  constructor() {
    super((device) => new ControllerDisplay(device, inject(DisplayItems).offeredBy(device)));
  }
}
