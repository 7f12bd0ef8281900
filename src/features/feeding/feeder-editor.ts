import { inject, Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordsEditor } from '@app/feature/device-record-editor';
import { deviceText, limitsOf, RecordEditor, shownIf, wholeNumber, within } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { supports } from '@core/model/limits/supports';
import { map, type Observable } from 'rxjs';
import { FEEDERS, type FeederPara } from './feeder-codes';
import { feedersOf } from './feeder.provider';

/** The device may tell the old filling level for so long after it has taken a new one. */
const SETTLING = 3000;

/** One feeder of the page. */
export class FeederRow extends RecordEditor<FeederPara> {
  private readonly device = inject(DEVICE);
  private readonly limits = getValidationParas(this.device).feeder;
  private refilled?: { readonly level: number; readonly until: number };

  readonly form = this.formFor(
    schema<FeederPara>((row) => {
      within(row.feederCapacity, () => limitsOf(this.limits, 'capacity'));
      within(row.feederAlarmThreshold, () => limitsOf(this.limits, 'alarmThreshold'));
      wholeNumber(row.feederCapacity);
      wholeNumber(row.feederAlarmThreshold);
      deviceText(row.description, () => this.limits.descriptionMaxLength);
      shownIf(row, () => supports(this.device, 'feeder', 'feederDescriptionsMinFirmware'), [row.description]);
    }),
  );

  /** The device has taken a new filling level. */
  refill(level: number): void {
    this.refilled = undefined;
    this.merge({ feederFillingLevel: level });
    this.refilled = { level, until: Date.now() + SETTLING };
  }

  override merge(live: Partial<FeederPara>): void {
    const { feederFillingLevel: told, ...others } = live;
    const { level, until = 0 } = this.refilled ?? {};
    const isOld = told !== undefined && told !== level && Date.now() < until;
    if (told === level) this.refilled = undefined;
    super.merge(isOld ? others : live);
  }
}

/** The automatic feeders of a controller, all on one page. */
@Injectable()
export class FeederEditor extends DeviceRecordsEditor<FeederPara, FeederRow> {
  constructor() {
    super(feedersOf);
  }

  /** Fills a feeder at once, whatever else is being edited. */
  refillFeeder(feeder: FeederRow, level: number): Observable<unknown> {
    const refilled = this.resources.write(feeder.stored, { feederFillingLevel: level });
    return refilled.pipe(map(() => feeder.refill(level)));
  }

  protected override newRow = () => new FeederRow(FEEDERS.empty);
}
