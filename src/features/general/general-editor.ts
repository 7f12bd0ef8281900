/*
 * Edits the general settings of one device: it builds a form with the limits of that device, and
 * the base class loads and saves the record. Each save passes through write(), which notes whether
 * it touches the clock, and then saved(), which in that case reads the clock again and has the
 * alert about it checked.
 */
import { inject, Injectable } from '@angular/core';
import { concatMap, type Observable, take, tap, timer } from 'rxjs';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { editableIf, limitsOf, shownIf, wholeNumber, within, withinDates } from '@app/forms';
import { AlarmProvider } from '@app/shell/alerts/alarm-provider';
import { isLargeController } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { GeneralParas } from './general-codes';
import { generalOf } from './general.provider';

/** After this time a device has heard from its time source. */
const TIME_ARRIVES = 10_000;

/**
 * A save that touches one of these can shift the device's clock against that of the phone, so the
 * clocks are compared afterwards.
 */
const CLOCK = ['time', 'date', 'timezone', 'mesMeszChange', 'autoTimesetSource'] as const;

@Injectable()
export class GeneralEditor extends DeviceRecordEditor<GeneralParas> {
  private readonly alarms = inject(AlarmProvider);
  /**
   * Carries the answer from write() to saved(), which isn't told the changes. Each write sets it
   * anew, so an earlier save of the clock has no effect on a later one.
   */
  private hasSetClock = false;

  readonly form = this.formOfTold((row) => {
    const { general, modulesValidationParas } = getValidationParas(this.device);
    const { PWCValidationParas } = modulesValidationParas;
    withinDates(row.date, () => ({ min: general.dateMin, max: general.dateMax }));
    within(row.changeTime, () => limitsOf(general, 'changeTime'));
    within(row.locLatitude, () => limitsOf(general, 'latitude'));
    within(row.locLongitude, () => limitsOf(general, 'longitude'));
    within(row.wirelessAddress, () => limitsOf(PWCValidationParas, 'Address'));
    within(row.timeOffset, () => limitsOf(general, 'timeOffset'));
    // These count days, an address and minutes; a fraction would pass the limits alone.
    for (const number of [row.changeTime, row.wirelessAddress, row.timeOffset]) wholeNumber(number);
    within(row.logoBrightness, () => limitsOf(general, 'brightness'));
    for (const light of [row.displayBrightness, row.displayDarken])
      within(light, () => limitsOf(general, 'displayBrightness'));
    for (const light of [row.ambientLightBrightness, row.ambientLightDarken])
      within(light, () => limitsOf(general, 'ambientLightBrightness'));

    // Source 0 or null leaves time and date open to the owner; 1 or 2 locks both.
    editableIf(row, ({ autoTimesetSource }) => !autoTimesetSource, [row.time, row.date]);
    // The two times matter in mode 2 only, between them; modes 0 and 1 don't look at them.
    editableIf(row, ({ alarmBeepMode }) => alarmBeepMode === 2, [row.alarmBeepStartTime, row.alarmBeepEndTime]);
    editableIf(row, ({ operationMode }) => operationMode === 'slave', [row.timeOffset, row.ambientLightMedrixStatus]);
    // They share a word with the language, on all controllers.
    shownIf(row, () => isLargeController(this.device), [row.keySound]);
    shownIf(row, () => supports(this.device, 'general', 'supportDisplayColorMode_minFirmware'), [row.displayColorMode]);
  });

  constructor() {
    super(generalOf);
  }

  protected override write(record: GeneralParas, changes: Partial<GeneralParas>): Observable<unknown> {
    // Looks for the key, not the value: a change of mesMeszChange to false or of the source to 0
    // counts as well.
    this.hasSetClock = CLOCK.some((field) => field in changes);
    return super.write(record, changes);
  }

  protected override saved(): void {
    super.saved();
    if (this.hasSetClock) this.compareClocks();
  }

  /** The alert about a wrong clock and the times of logbook and charts go by what was read at the start. */
  private compareClocks(): void {
    // Reads first and compares when the reading has arrived; the comparison would otherwise use
    // the old offset.
    const read = this.device.readClock().pipe(tap(() => this.alarms.compareClocks()));
    // Ticks at 0 and 10 seconds. A clock set by hand is right at once and needs the first tick
    // alone; one with a source is compared again when that has had time to answer. A second
    // reading waits until the first has ended.
    timer(0, TIME_ARRIVES)
      .pipe(
        take(this.stored.autoTimesetSource ? 2 : 1),
        concatMap(() => read),
        this.device.untilDestroyed(),
      )
      // A silent device has its own alert.
      .subscribe({ error: () => undefined });
  }
}
