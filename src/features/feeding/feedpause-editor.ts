import { inject, Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordsEditor } from '@app/feature/device-record-editor';
import { deviceText, limitsOf, RecordEditor, shownIf, wholeNumber, within } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { knowsFeeders } from '@core/model/device-abilities';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { FEEDPAUSES, type FeedpausePara, supportsNames } from './feedpause-codes';
import { feedPausesOf } from './feedpause.provider';

/** One feed pause of the page. */
class FeedpauseRow extends RecordEditor<FeedpausePara> {
  private readonly device = inject(DEVICE);
  private readonly limits = getValidationParas(this.device).feedpause;

  readonly form = this.formFor(
    schema<FeedpausePara>((row) => {
      within(row.duration, () => limitsOf(this.limits, 'duration'));
      wholeNumber(row.duration);
      deviceText(row.description, () => this.limits.descriptionMaxLength);
      shownIf(row, () => knowsFeeders(this.device), [row.FeederIndex]);
      shownIf(row, () => supportsNames(this.device), [row.description]);
    }),
  );
}

/** The feed pauses of a controller, all on one page. */
@Injectable()
export class FeedpauseEditor extends DeviceRecordsEditor<FeedpausePara, FeedpauseRow> {
  constructor() {
    super(feedPausesOf);
  }

  protected override newRow = () => new FeedpauseRow(FEEDPAUSES.empty);
}
