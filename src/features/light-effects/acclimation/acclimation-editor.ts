import { Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { DeviceResources } from '@app/feature/device-resources';
import { editableIf, limitsOf, wholeNumber, within, withinDates } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { ACCLIMATION, type AcclimationPara } from './acclimation-codes';

@Injectable()
export class AcclimationEditor extends DeviceRecordEditor<AcclimationPara> {
  readonly form = this.formFor(
    schema((row) => {
      const limits = getValidationParas(this.device).acclimation;
      const { dateMin: min, dateMax: max } = limits;
      withinDates(row.startDate, () => ({ min, max }));
      withinDates(row.endDate, ({ valueOf }) => ({
        min: valueOf(row.startDate).slice(0, min.length) || min,
        max,
      }));
      for (const percent of [row.startPercent, row.endPercent]) {
        within(percent, () => limitsOf(limits, 'percent'));
        wholeNumber(percent);
      }
      editableIf(row, ({ active }) => active, [row.startDate, row.endDate, row.startPercent, row.endPercent]);
    }),
  );

  constructor() {
    super((device) => new DeviceResources(device, ACCLIMATION));
  }
}
