/*
 * Holds the working copy of one device's thunderstorm record and splits its editing into two
 * forms, one for each tab. The number rows write through `general`, while planned times and
 * weekdays go through `plan`. `editTime` opens the modal and puts its result back into the copy;
 * nothing is sent to the device by that.
 */
import { inject, Injectable } from '@angular/core';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { above, limitsOf, wholeNumber, within } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { ThunderstormTimeModal } from '../pages';
import { THUNDERSTORM_PLAN, type ThunderstormPara } from './thunderstorm-codes';
import { thunderstormOf } from './thunderstorm.provider';

/**
 * Each name is both a field of the record and a key of the limits, so a new entry needs both.
 */
const SETTINGS = ['intensity', 'darkening', 'flashBrightness', 'rndDuration', 'rndMinWait', 'rndMaxWait'] as const;

/** The thunderstorms that the settings tab and the schedule tab edit. */
@Injectable()
export class ThunderstormTabsProvider extends DeviceRecordEditor<ThunderstormPara> {
  private readonly modals = inject(Modals);
  private readonly limits = getValidationParas(this.device).thunderstorm;

  readonly general = this.formOfTold((row) => {
    for (const setting of SETTINGS) {
      within(row[setting], () => limitsOf(this.limits, setting));
      wholeNumber(row[setting]);
    }
    // Compares the two waits with each other, which the separate limits can't do.
    above(row.rndMaxWait, row.rndMinWait);
  });
  readonly plan = this.formOfTold(() => undefined);

  constructor() {
    super(thunderstormOf);
  }

  /** Asks for a thunderstorm: in place of the one at this place, or to add it. */
  async editTime(place?: number): Promise<void> {
    // Null, for times not yet told, counts as an empty list.
    const times = this.copy().thunderstormTimes ?? [];
    const entry = place === undefined ? undefined : times[place];
    const changed = await this.modals.open(ThunderstormTimeModal, { entry });
    // Undefined means that the modal was left without a result. An empty array is truthy, so a
    // deletion gets past this line.
    if (!changed) return;
    // `toSpliced` makes a new array, so sorting doesn't touch the one in the copy. With three
    // storms and place 1, a changed entry replaces the second, and an empty result leaves two.
    // Without a place nothing is removed and the new one is put at the end before sorting.
    const edited = times.toSpliced(place ?? times.length, entry ? 1 : 0, ...changed).sort(THUNDERSTORM_PLAN.order);
    this.plan.thunderstormTimes().controlValue.set(edited);
  }
}
