import { Component, computed, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { type ActionTexts, DeviceTasks } from '@app/feature/device-tasks';
import { limitsOf, WritePermissionRequired } from '@app/forms';
import { tidy } from '@app/forms/unit';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { OverlaysProvider } from '@app/services/overlays';
import { Family } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { SensorType } from '@core/model/sensor-type';
import { SensorChangeMeasRangeModal, SensorTempCalibrationModal } from '../pages';
import {
  adjustTemp,
  changeMeasRange,
  correctionOf,
  fixDigTempIssue,
  measuringRanges,
  setCalibrationData,
} from '../sensor-actions';
import { SensorTabsProvider } from '../sensor-tabs.provider';

const TEXTS = 'SENSORS.VIEW_DETAILS';

/** Actions that change a sensor at once. */
@Component({
  selector: 'app-sensor-maintenance',
  imports: [IonButton, TranslatePipe, WritePermissionRequired],
  template: `
    @if (actions().length) {
      <div class="group-head">
        <h2>{{ 'SENSORS.VIEW_DETAILS.GROUPS.MAINTENANCE' | translate }}</h2>
      </div>
      <div class="cards">
        @for (action of actions(); track action.text) {
          <ion-button
            expand="block"
            fill="outline"
            writePermissionRequired
            [disabled]="!sensor().Enabled"
            (click)="action.run()"
          >
            {{ action.text | translate }}
          </ion-button>
        }
      </div>
    }
  `,
})
export class SensorMaintenance {
  private readonly tabs = inject(SensorTabsProvider);
  private readonly device = this.tabs.device;
  private readonly tasks = inject(DeviceTasks);
  private readonly alerts = inject(Alerts);
  private readonly modals = inject(Modals);
  private readonly overlays = inject(OverlaysProvider);
  private readonly translate = inject(TranslateService);
  private readonly numbers = inject(LocaleNumberPipe);
  private readonly left = inject(DestroyRef);
  protected readonly sensor = this.tabs.copy;
  private readonly ranges = computed(() => measuringRanges(this.device, this.sensor()));

  protected readonly actions = computed(() => {
    const { sensorType, isVirtualSensor } = this.sensor();
    const isExpertsTemperature = sensorType === SensorType.TEMP && this.tabs.expertMode();
    const isMedrix3 = this.device.family === Family.Medrix3;
    const actions = [
      {
        text: `${TEXTS}.CALIBRATE_TEMPERATURE`,
        offered: isExpertsTemperature && isMedrix3,
        run: () => this.calibrateTemp(),
      },
      {
        text: `${TEXTS}.ADJUST_TEMPERATURE`,
        offered: isExpertsTemperature && !isVirtualSensor,
        run: () => this.adjustTemp(),
      },
      { text: `${TEXTS}.MEASUREMENT_RANGE`, offered: this.ranges().length > 0, run: () => this.changeMeasRange() },
      { text: `${TEXTS}.FIX_DIG_TEMPERATURE`, offered: isExpertsTemperature, run: () => this.fixDigTempIssue() },
    ];
    return this.tabs.offered.maintenance ? actions.filter(({ offered }) => offered) : [];
  });

  private async calibrateTemp(): Promise<void> {
    const { calibrationDataADC1: ADC1, calibrationDataADC2: ADC2 } = this.sensor();
    const limits = limitsOf(this.tabs.limits(), 'adc');
    const data = await this.modals.open(SensorTempCalibrationModal, { ADC1, ADC2, limits });
    if (data) this.calibrate((device) => setCalibrationData(device, this.index, data), 'MODAL_TEMP_CALIBRATION');
  }

  private adjustTemp(): void {
    correctionOf(this.device, this.sensor())
      .pipe(this.tasks.reading(), takeUntilDestroyed(this.left))
      .subscribe((correction) => void this.askForRise(correction));
  }

  /** With the correction that the sensor has already it must stay within the limits. */
  private async askForRise(correction?: number): Promise<void> {
    const limits = limitsOf(this.tabs.limits(), 'offset');
    const [min, max] = [limits.min, limits.max].map((limit) => tidy(limit - (correction ?? 0))) as [number, number];
    const values = { min: this.signed(min), max: this.signed(max), correction: this.signed(correction ?? 0) };
    const texts = this.translate.instant(`${TEXTS}.PROMPT_ADJUST_TEMP`, values);
    const { TITLE: header, MESSAGE, PRESENT, ADJUST_NOW: apply } = texts;
    const message = correction === undefined ? MESSAGE : `${MESSAGE}\n\n${PRESENT}`;
    const rise = await this.alerts.askNumber({ header, message, apply, min, max });
    if (rise !== undefined)
      this.calibrate((device) => adjustTemp(device, this.sensor(), rise, limits), 'PROMPT_ADJUST_TEMP');
  }

  private signed(value: number): string {
    return (value > 0 ? '+' : '') + this.numbers.transform(value);
  }

  private fixDigTempIssue(): void {
    const question = `${TEXTS}.CONFIRM_FIX_DIG_TEMP_ISSUE.MESSAGE`;
    this.calibrate((device) => fixDigTempIssue(device, this.index), 'CONFIRM_FIX_DIG_TEMP_ISSUE', { question });
  }

  /** What the device has told of itself doesn't hold any more: the user connects it anew. */
  private async changeMeasRange(): Promise<void> {
    if (!(await this.tabs.isSettled())) return;
    const { sensorType } = this.sensor();
    const type = await this.modals.open(SensorChangeMeasRangeModal, { currentType: sensorType, types: this.ranges() });
    if (type === undefined || type === sensorType) return;
    this.act(
      (device) => changeMeasRange(device, this.index, type),
      { loading: `${TEXTS}.MODAL_CHANGE_MEAS_RANGE.LOADING_TEXT` },
      () => this.overlays.disconnectFromDevice(),
    );
  }

  private get index(): number {
    return this.sensor().resourceIndex;
  }

  private calibrate(action: (device: QuarvDevice) => Observable<true>, name: string, texts: ActionTexts = {}): void {
    const [loading, done] = [`${TEXTS}.${name}.LOADING_TEXT`, `${TEXTS}.${name}.SUCCESS_TEXT`];
    this.act(action, { ...texts, loading, done }, () => this.tabs.refresh());
  }

  private act(action: (device: QuarvDevice) => Observable<true>, texts: ActionTexts, done: () => void): void {
    action(this.device).pipe(this.tasks.acting(texts), takeUntilDestroyed(this.left)).subscribe(done);
  }
}
