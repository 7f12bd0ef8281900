import type { CodeRow } from '@app/feature/code-row';
import { providerFor } from '@app/feature/provider-for';
import { readRecord, writeRecord } from '@app/feature/records';
import type { MaxAge } from '@core/link/quarv-device-provider';
import { Family, isLuminaire } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { concat, last, map, type Observable, switchMap } from 'rxjs';
import { DESCRIPTION, PROPS, SETTINGS, slotsOf, TODAY } from './timer-codes';
import { EMPTY_TIMER, TIMER_DAYMODE, type TimerPara } from './timer-model';
import { planned } from './timer-times';

type Step = [rows: readonly CodeRow<TimerPara>[], changes: Partial<TimerPara>];

/**
 * The device takes one code after the other. Under another mode a time of day would be a dose, and more doses a day may come
 * with smaller ones: until all of it has arrived, such a timer does nothing.
 */
const RESTING: Partial<TimerPara> = { Switchtimes: [], dosingsPerDay: 0 };

/** The timers of a controller or a dosing pump. */
export class QuarvDeviceProviderTimer {
  constructor(private readonly quarvdev: QuarvDevice) {}

  /** Reads one timer: all of it, or only its name. */
  getParasViewConnector(resourceIndex: number, short = false, maxAge: MaxAge = false): Observable<TimerPara> {
    const empty = { ...EMPTY_TIMER, resourceIndex };
    if (short) return readRecord(this.quarvdev, [DESCRIPTION], resourceIndex, empty, maxAge);
    return this.readToday(empty).pipe(
      switchMap((timer) => readRecord(this.quarvdev, SETTINGS, resourceIndex, timer, maxAge)),
      switchMap((timer) => readRecord(this.quarvdev, slotsOf(timer), resourceIndex, timer, maxAge)),
      map(planned),
    );
  }

  setParasViewConnector(timer: TimerPara, changes: Partial<TimerPara>): Observable<true> {
    const next = { ...timer, ...changes };
    const written = { ...changes };
    // The device has one place for the weekdays and the interval: what was set in the other mode counts for nothing.
    const unused =
      next.dayMode === TIMER_DAYMODE.DOW ? (['timerInterval', 'DayOffset'] as const) : (['weekdays'] as const);
    for (const field of unused) delete written[field];
    const rows = [...slotsOf(next), ...SETTINGS];
    const others = rows.filter((row) => row !== PROPS);
    const steps: Step[] =
      'switchMode' in written || 'dosingsPerDay' in written
        ? [
            [[PROPS], RESTING],
            [others, written],
            [[PROPS], written],
          ]
        : [[rows, written]];
    return this.readToday(timer).pipe(
      switchMap((timer) =>
        concat(...steps.map(([rows, part]) => writeRecord(this.quarvdev, rows, timer.resourceIndex, timer, part))),
      ),
      last(),
    );
  }

  /** Always fresh: after midnight a cycle would begin a day late. */
  private readToday(timer: TimerPara): Observable<TimerPara> {
    return readRecord(this.quarvdev, [TODAY], timer.resourceIndex, timer, true);
  }
}

export const timerProvider = providerFor(QuarvDeviceProviderTimer, (device) => !isLuminaire(device));

/** More than some devices tell of themselves. */
const COUNTS: Partial<Record<Family, number>> = { [Family.Medrix4]: 32, [Family.Medrix3]: 32, [Family.MedrixMini]: 4 };

/** The indexes of a device's timers, for all who offer a choice of them. */
export const getInstalledTimers = ({ family }: QuarvDevice): number[] =>
  Array.from({ length: COUNTS[family] ?? 2 }, (_, index) => index);
