import { Component, computed, DestroyRef, inject, input, linkedSignal, signal } from '@angular/core';
import { type Field, form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import {
  catchError,
  defaultIfEmpty,
  EMPTY,
  finalize,
  map,
  NEVER,
  type Observable,
  of,
  Subscription,
  switchMap,
} from 'rxjs';
import { DeviceTasks } from '@app/feature/device-tasks';
import { NumberRow, RowGroup, ValueRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { OverlaysProvider } from '@app/services/overlays';
import { StayAwake } from '@app/services/stay-awake';
import { ProgressBarComponent } from '@app/widgets/progress-bar';
import { SlidesProvider, type SlideStep } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { getDecPartForView, getSensorDescription } from '@core/model/sensor-descriptions';
import { KHW_PSEUDOSENSORINDEX, SensorType } from '@core/model/sensor-type';
import { Sounds } from '@platform/sounds';
import {
  type CalibratedSensor,
  type CalibrationEntry,
  type CalibrationParas,
  CalibrationState,
  isConductance,
} from './calibration-model';
import { SensorCalibration } from './calibration.provider';
import { calibrationRules } from './calibration-rules';

/** In the order in which people come to them. */
enum CalibrationSlide {
  CONFIGURE,
  CONFIGURE_CAL1VALUE,
  CONFIGURE_CAL2VALUE,
  CONFIGURE_SIGNALFILTER,
  PREPARESTEP1,
  CALIBRATING1,
  PREPARESTEP2,
  CALIBRATING2,
  DONE,
}
const { CONFIGURE, CONFIGURE_CAL1VALUE, CONFIGURE_CAL2VALUE, CONFIGURE_SIGNALFILTER, DONE } = CalibrationSlide;
const { PREPARESTEP1, CALIBRATING1, PREPARESTEP2, CALIBRATING2 } = CalibrationSlide;
const { IDLE, CALI1ACTIVE, CALI1DONE, CALI2ACTIVE, CALI2DONE } = CalibrationState;

/** What follows once a point is measured. */
const AFTER_POINT: Partial<Record<CalibrationSlide, [state: CalibrationState, next: CalibrationSlide]>> = {
  [CALIBRATING1]: [CALI1DONE, PREPARESTEP2],
  [CALIBRATING2]: [CALI2DONE, DONE],
};

const UNKNOWN: CalibrationParas = { state: null, actADC: null, maxADCDiff: null, timeout: null };

/** Leads through the calibration of a sensor: which fluids there are, when to dip the probe, and how long that takes. */
@Component({
  selector: 'app-calibration-wizard',
  imports: [
    IonButton,
    IonIcon,
    LocaleNumberPipe,
    NumberRow,
    ProgressBarComponent,
    RowGroup,
    Slide,
    TranslatePipe,
    ValueRow,
    WizardFrame,
  ],
  templateUrl: './calibration-wizard.html',
  styleUrl: './calibration-wizard.css',
  // Whoever closes the browser leaves no sensor half calibrated.
  host: { '(window:pagehide)': 'calibration().end()' },
})
export class CalibrationWizardPage {
  readonly sensorPagePara = input.required<CalibratedSensor>();
  readonly expertMode = input(false);
  /** The calibration was saved. */
  declare readonly result?: true;

  private readonly device = inject(DEVICE);
  private readonly tasks = inject(DeviceTasks);
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly overlays = inject(OverlaysProvider);
  private readonly sounds = inject(Sounds);
  private readonly stayAwake = inject(StayAwake);
  private readonly closed = inject(DestroyRef);

  protected readonly calibration = computed(() => new SensorCalibration(this.device, this.sensorPagePara()));
  private polling = new Subscription();
  protected readonly paras = signal(UNKNOWN);
  /** Since the device was told to begin. */
  protected readonly hasStarted = computed(() => this.slides.currentStep().ID >= PREPARESTEP1);
  /** Here or on another phone. */
  protected readonly isOngoing = computed(() => this.hasStarted() || (this.paras().state ?? IDLE) > IDLE);

  private readonly type = computed(() => this.sensorPagePara().sensorType);
  private readonly isAnalyser = computed(() => this.sensorPagePara().resourceIndex === KHW_PSEUDOSENSORINDEX);
  protected readonly isConductance = computed(() => isConductance(this.type()));
  /** By which the texts differ. */
  protected readonly kind = computed(
    () => `SENSORTYPE_${this.isConductance() ? 'CONDUCTANCE' : SensorType[this.type()]}`,
  );
  protected readonly unit = computed(() => ({
    text: getSensorDescription(this.type())?.pUnit[0] ?? '',
    decimals: getDecPartForView(this.type(), 0),
  }));

  protected readonly entry = linkedSignal<CalibrationEntry>(() => {
    const { calibrationDataValue1, calibrationDataValue2 } = this.sensorPagePara();
    return { calibrationDataValue1, calibrationDataValue2, calibrationTolerance: 2, bufferTemp: 25 };
  });
  protected readonly form = form(
    this.entry,
    calibrationRules(() => getValidationParas(this.device).sensor[this.type()]!),
  );

  protected readonly Slide = CalibrationSlide;
  /** For both points the slides on which people name the fluid, dip the probe into it, and wait. */
  protected readonly points = [
    {
      value: 'calibrationDataValue1',
      name: CONFIGURE_CAL1VALUE,
      nameTexts: 'CALIBRATION_WIZARD.SLIDE_CALIBRATIONSTATE_CONFIGURE_CAL1VALUE',
      prepare: PREPARESTEP1,
      prepareTexts: 'CALIBRATION_WIZARD.SLIDE_CALIBRATIONSTATE_PREPARESTEP1',
      measure: CALIBRATING1,
    },
    {
      value: 'calibrationDataValue2',
      name: CONFIGURE_CAL2VALUE,
      nameTexts: 'CALIBRATION_WIZARD.SLIDE_CALIBRATIONSTATE_CONFIGURE_CAL2VALUE',
      prepare: PREPARESTEP2,
      prepareTexts: 'CALIBRATION_WIZARD.SLIDE_CALIBRATIONSTATE_PREPARESTEP2',
      measure: CALIBRATING2,
    },
  ] as const;

  /** The differences of a probe shrink until they are tolerated; an analyser's electrode is measured more finely. */
  protected readonly progress = computed(() => {
    const { state, maxADCDiff } = this.paras();
    if (maxADCDiff === null || (state !== CALI1ACTIVE && state !== CALI2ACTIVE)) return 0;
    const difference = maxADCDiff / (this.isAnalyser() ? 16 : 1);
    return Math.min(100, 100 * Math.sqrt(this.entry().calibrationTolerance / difference));
  });

  protected readonly slides: SlidesProvider<CalibrationSlide> = new SlidesProvider<CalibrationSlide>([
    this.step(CONFIGURE, { offersNext: () => !this.isOngoing(), onNext: () => this.begin() }),
    this.step(CONFIGURE_CAL1VALUE, {
      isValid: () => mayGoOn(this.form.calibrationDataValue1),
      onNext: () => this.setFluid(1, CONFIGURE_CAL2VALUE),
    }),
    this.step(CONFIGURE_CAL2VALUE, {
      isValid: () => mayGoOn(this.form.calibrationDataValue2),
      onNext: () => this.setFluid(2, CONFIGURE_SIGNALFILTER),
    }),
    this.step(CONFIGURE_SIGNALFILTER, {
      isValid: () => mayGoOn(this.form.calibrationTolerance) && mayGoOn(this.form.bufferTemp),
      onNext: () => this.start(),
    }),
    this.step(PREPARESTEP1, { onNext: () => this.measure(1, CALIBRATING1) }),
    this.step(CALIBRATING1, { onEnter: () => this.follow(true) }),
    this.step(PREPARESTEP2, { onNext: () => this.measure(2, CALIBRATING2) }),
    this.step(CALIBRATING2, { onEnter: () => this.follow(true) }),
    this.step(DONE, { nextText: () => 'SHARED.BUTTONS.SAVE', onNext: () => this.save() }),
  ]);

  constructor() {
    stayOpen({ ask: () => this.mayClose() });
    this.closed.onDestroy(() => this.calibration().end());
  }

  /** Both fluids may have taken a quarter of an hour. */
  private async mayClose(): Promise<boolean> {
    if (!this.hasStarted()) return true;
    return this.alerts.ask('CALIBRATION_WIZARD.ALERT_CANCEL.MESSAGE');
  }

  protected cancel(): void {
    this.polling.unsubscribe();
    this.calibration().calibrationCancel();
    void this.modals.close();
  }

  private step(ID: CalibrationSlide, step: Partial<SlideStep<CalibrationSlide>> = {}): SlideStep<CalibrationSlide> {
    return { ID, canGoBack: () => false, onEnter: () => this.follow(), ...step };
  }

  /** Anew on each slide: what the device has told before a command counts for nothing after it. */
  private follow(isMeasuring = false): Subscription {
    const state = this.calibration().getCalibrationState();
    this.paras.update((paras) => ({ ...paras, maxADCDiff: null }));
    // It takes minutes, and a phone that sleeps can't call people back to the probe.
    this.polling = (isMeasuring ? this.stayAwake.during(state) : state).subscribe((change) => {
      this.paras.update((paras) => ({ ...paras, ...change }));
      this.changed(change.state);
    });
    return this.polling;
  }

  private changed(state?: CalibrationState | null): void {
    const [done, next] = AFTER_POINT[this.slides.currentStep().ID] ?? [];
    if (next !== undefined && state === done) {
      this.sounds.actionFinished();
      this.slides.slideTo(next);
    } else if (state === IDLE && this.hasStarted()) {
      if (this.calibration().isSaved) this.saved();
      else this.failed();
    }
  }

  /** Of the analyser's electrode the fluids are known. */
  private begin(): Observable<CalibrationSlide> {
    if (this.isAnalyser()) return this.start();
    return of(this.type() === SensorType.PH ? CONFIGURE_CAL1VALUE : CONFIGURE_CAL2VALUE);
  }

  private setFluid(point: 1 | 2, next: CalibrationSlide): Observable<CalibrationSlide> {
    const value = this.entry()[`calibrationDataValue${point}`];
    if (value === null) return EMPTY;
    return this.calibration()
      .calibrationSetValue(point, value)
      .pipe(
        this.tasks.writing(),
        map(() => next),
      );
  }

  private start(): Observable<CalibrationSlide> {
    const { calibrationTolerance, bufferTemp } = this.entry();
    return this.command(this.calibration().calibrationStart(calibrationTolerance, bufferTemp), PREPARESTEP1);
  }

  private measure(point: 1 | 2, next: CalibrationSlide): Observable<CalibrationSlide> {
    this.sounds.prepare();
    return this.command(this.calibration().calibrationProceed(point), next);
  }

  private command(command: Observable<true>, next: CalibrationSlide): Observable<CalibrationSlide> {
    this.polling.unsubscribe();
    return command.pipe(
      map(() => next),
      catchError(() => this.failed()),
      finalize(this.overlays.loadingMessage.present()),
    );
  }

  private save(): Observable<CalibrationSlide> {
    this.polling.unsubscribe();
    return this.calibration()
      .calibrationSave()
      .pipe(
        this.tasks.writing(),
        switchMap(() => this.saved()),
        // People have given it up for now.
        defaultIfEmpty(DONE),
      );
  }

  private saved(): Observable<never> {
    this.polling.unsubscribe();
    void this.modals.close(true).then(() => this.overlays.changesSavedToast());
    return NEVER;
  }

  /** However people close the alert, the wizard closes too. */
  private failed(): Observable<never> {
    this.polling.unsubscribe();
    void this.alerts
      .tell('CALIBRATION_WIZARD.ALERT_CALIBRATION_FAILED.MESSAGE')
      .then(() => this.closed.destroyed || this.modals.close());
    return EMPTY;
  }
}

/** What the device holds may lie outside the limits, until it is edited. But both points can't be the same. */
function mayGoOn(row: Field<number | null>): boolean {
  const { valid, dirty, value, errors } = row();
  return valid() || (!dirty() && value() !== null && !errors().some(({ kind }) => kind === 'same'));
}
