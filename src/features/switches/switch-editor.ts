import { inject, Injectable, signal } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { forkJoin, map, type Observable, of } from 'rxjs';
import type { Age } from '@app/feature/device-resources';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { type ListedResource, ResourceLists } from '@app/feature/resource-lists';
import type { SwitchFunction } from '@app/feature/switch-functions';
import { deviceText, editableIf, shownIf, wholeNumber, within } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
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
  private readonly device = inject(DEVICE);
  private readonly lists = inject(ResourceLists);

  readonly limits = getValidationParas(this.device).switchChannel;
  readonly isSocketKnown = knowsSockets(this.device);
  /** What the channel can follow, and the feeders that can switch it off. */
  readonly switchFunctions = signal<readonly SwitchFunction[]>([]);
  readonly feeders = signal<readonly ListedResource[]>([]);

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
    super(switchChannelsOf(inject(DEVICE)));
  }

  protected override read(age: Age): Observable<readonly SwitchchannelPara[]> {
    const feeders = supportsFeedingShutOff(this.device) ? this.lists.of(this.device, 'feeders') : of([]);
    return forkJoin([super.read(age), getSwitchFunctions(this.device), feeders]).pipe(
      map(([channels, functions, feeders]) => {
        this.switchFunctions.set(functions);
        this.feeders.set(feeders);
        return channels;
      }),
    );
  }
}
