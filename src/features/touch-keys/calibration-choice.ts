import { computed, inject, Injectable, signal } from '@angular/core';
import { finalize, type Observable } from 'rxjs';
import { DeviceTasks } from '@app/feature/device-tasks';
import { RecordList } from '@app/feature/record-list';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { calibrationModeOf, setCalibrateKeys, setCalibrationMode } from './touch-key.provider';

const STARTED = 'EXTRAS.CAPTOUCH.ALERT_CALIBRATION_STARTED.MESSAGE';
const NOT_SET = 'EXTRAS.CAPTOUCH.ALERT_MODE_NOT_SET.MESSAGE';
const NOT_CALIBRATED = 'EXTRAS.CAPTOUCH.ALERT_NOT_CALIBRATED.MESSAGE';

/** Which calibration the keys go by: the one that the device tells, or that was just chosen. */
@Injectable()
export class CalibrationChoice {
  private readonly device = inject(DEVICE);
  private readonly tasks = inject(DeviceTasks);
  private readonly alerts = inject(Alerts);
  private readonly modes = new RecordList(calibrationModeOf);
  private readonly told = computed(() => this.modes.records()[0]?.isOwn ?? null);
  /** Until the device tells it too, or has failed to take it. */
  private readonly chosen = signal<boolean | undefined>(undefined);

  readonly isOwn = computed(() => this.chosen() ?? this.told());

  choose(isOwn: boolean): void {
    if (isOwn !== this.isOwn()) this.change(isOwn, setCalibrationMode(this.device, isOwn), NOT_SET).subscribe();
  }

  calibrate(): void {
    this.change(true, setCalibrateKeys(this.device), NOT_CALIBRATED).subscribe(() => void this.alerts.tell(STARTED));
  }

  private change(isOwn: boolean, action: Observable<true>, failed: string): Observable<true> {
    this.chosen.set(isOwn);
    return action.pipe(
      this.tasks.acting({ failed }, () => this.told() === isOwn),
      finalize(() => this.chosen.set(undefined)),
    );
  }
}
