import { inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { schema } from '@angular/forms/signals';
import { filter, switchMap, take } from 'rxjs';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { readBeside } from '@app/feature/read-beside';
import { ResourceLists } from '@app/feature/resource-lists';
import { switchFunctions } from '@app/feature/switch-functions';
import { deviceText, editableIf, shownIf, wholeNumber, within } from '@app/forms';
import { supports } from '@core/model/limits/supports';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { knowsSockets, supportsFeedingShutOff } from './switch-codes';
import type { SwitchchannelPara } from './switch-model';
import { getSwitchFunctions, switchChannelsOf } from './switch.provider';

/** As many as its bits in the device can hold. */
const BLACKOUT_DELAYS = { min: 0, max: 31 };

/** The switch channel that a page edits. */
@Injectable()
export class SwitchEditor extends DeviceRecordEditor<SwitchchannelPara> {
  private readonly lists = inject(ResourceLists);

  readonly limits = getValidationParas(this.device).switchChannel;
  readonly isSocketKnown = knowsSockets(this.device);
  /** On a slow link the names of all sensors and feeders take long: the channel itself comes first. */
  private readonly isRead = toObservable(this.known).pipe(filter(Boolean), take(1));
  /** What the channel can follow. */
  readonly switchFunctions = readBeside(
    this.isRead.pipe(switchMap(() => getSwitchFunctions(this.device))),
    switchFunctions(this.device, []),
  );
  /** Those that can switch it off. */
  readonly feeders = readBeside(
    this.isRead.pipe(
      switchMap(() => (supportsFeedingShutOff(this.device) ? this.lists.of(this.device, 'feeders') : [])),
    ),
    [],
  );

  readonly form = this.formFor(
    schema<SwitchchannelPara>((row) => {
      deviceText(row.description, () => this.limits.descriptionMaxLength);
      within(row.BlackoutDelay, () => BLACKOUT_DELAYS);
      wholeNumber(row.BlackoutDelay);
      shownIf(row, () => this.isSocketKnown, [row.description]);
      editableIf(row, () => supports(this.device, 'switchChannel', 'ohmMinFirmware'), [row.operationHourMeter]);
      shownIf(row, () => this.feeders().length > 0, [row.feedingShutOff]);
    }),
  );

  constructor() {
    super(switchChannelsOf);
  }
}
