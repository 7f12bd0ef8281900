import { computed, inject, Injectable } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, filter, of, switchMap, take } from 'rxjs';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { DEVICE } from '@app/services/current-device';
import { SettingsProvider } from '@app/services/settings';
import { keepsMeasurements } from '@core/model/device-abilities';
import { isDosingPump, isLargeController } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { SensorType } from '@core/model/sensor-type';
import type { SensorParas } from './sensor-model';
import { sensorsOf } from './sensor.provider';
import { type Offered, sensorRules } from './sensor-rules';

/** Sensors whose readings depend on the temperature, and so on another sensor. */
const CORRECTED = [SensorType.CONDUCTANCE_F, SensorType.CONDUCTANCE_S, SensorType.OXYGEN];

/** The sensor that a group of tabs edits: one of a controller, or that of a dosing pump. */
@Injectable()
export class SensorTabsProvider extends DeviceRecordEditor<SensorParas> {
  readonly device = inject(DEVICE);
  private readonly settings = inject(SettingsProvider).allSettings;
  private readonly type = computed(() => this.copy().sensorType);

  readonly expertMode = computed(() => this.settings().ExpertMode);
  readonly limits = computed(() => {
    const { sensor } = getValidationParas(this.device);
    return sensor[this.type()] ?? sensor[SensorType.TEMP]!;
  });
  readonly offered = offeredBy(this.device);
  readonly details = this.formFor(sensorRules(this.limits, this.offered, this.expertMode));

  /** The device's sensors, as soon as the edited one can be corrected by one of them. */
  readonly sensors = toSignal(
    toObservable(this.type).pipe(
      filter((type) => CORRECTED.includes(type)),
      take(1),
      switchMap(() => sensorsOf(this.device).installed()),
      catchError(() => of([])),
    ),
    { initialValue: [] },
  );

  constructor() {
    super(sensorsOf(inject(DEVICE)));
  }
}

function offeredBy(device: QuarvDevice): Offered {
  const isPump = isDosingPump(device);
  const recording = keepsMeasurements(device);
  const isLarge = isLargeController(device);
  return {
    properties: !isPump || recording,
    recording,
    description: isLarge,
    regulation: !isPump,
    waterChange: isLarge,
    maintenance: isLarge,
    dynamicNominalValue: isLarge,
    calibration: supports(device, 'sensor', 'supportCalibrationWizardMinFirmware'),
  };
}
