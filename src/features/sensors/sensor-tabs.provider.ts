import { computed, inject, Injectable } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, EMPTY, filter, type Observable, of, switchMap, take } from 'rxjs';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { SettingsProvider } from '@app/services/settings';
import type { MaxAge } from '@core/link/quarv-device-provider';
import { UnscaleValue } from '@core/link/scale-value';
import { keepsMeasurements } from '@core/model/device-abilities';
import { isLargeController } from '@core/model/family';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { SensorType } from '@core/model/sensor-type';
import type { CalibrationData } from './sensor-codes';
import { EMPTY_SENSOR, type SensorParas } from './sensor-model';
import { dosingPumpSensor } from './dodev-sensor.provider';
import { controllerSensors } from './sensor.provider';
import { type Offered, sensorRules } from './sensor-rules';

/** Sensors whose readings depend on the temperature, and so on another sensor. */
const CORRECTED = [SensorType.CONDUCTANCE_F, SensorType.CONDUCTANCE_S, SensorType.OXYGEN];

/** The sensor that a group of tabs edits: one of a controller, or that of a dosing pump. */
@Injectable()
export class SensorTabsProvider extends DeviceRecordEditor<SensorParas> {
  readonly quarvdev = inject(CURRENT_DEVICE).get();
  private readonly settings = inject(SettingsProvider).allSettings;
  private readonly controller = controllerSensors(this.quarvdev);
  private readonly pump = dosingPumpSensor(this.quarvdev);
  /** The device keeps none: whoever lists the sensors names them. */
  sensorName = '';
  private readonly type = computed(() => this.copy().sensorType);

  readonly expertMode = computed(() => this.settings().ExpertMode);
  readonly limits = computed(() => {
    const { sensor } = getValidationParas(this.quarvdev);
    return sensor[this.type()] ?? sensor[SensorType.TEMP]!;
  });
  readonly offered = offeredBy(this.quarvdev);
  readonly details = this.formFor(sensorRules(this.limits, this.offered, this.expertMode));

  /** The controller's sensors, as soon as the edited one can be corrected by one of them. */
  readonly sensors = toSignal(
    toObservable(this.type).pipe(
      filter((type) => CORRECTED.includes(type)),
      take(1),
      switchMap(() => this.controller?.getInstalledResources() ?? EMPTY),
      catchError(() => of([])),
    ),
    { initialValue: [] },
  );

  constructor() {
    super(EMPTY_SENSOR);
  }

  /** An action has written this at once: it is no edit any more. */
  takeCalibration({ ADC1, ADC2, Value1, Value2 }: CalibrationData): void {
    const data = {
      ...(ADC1 !== undefined && { calibrationDataADC1: ADC1 }),
      ...(ADC2 !== undefined && { calibrationDataADC2: ADC2 }),
      ...(Value1 !== undefined && { calibrationDataValue1: UnscaleValue(Value1, 1) }),
      ...(Value2 !== undefined && { calibrationDataValue2: UnscaleValue(Value2, 1) }),
    };
    this.merge(data);
  }

  protected override read(maxAge: MaxAge): Observable<SensorParas> {
    const sensor = { resourceIndex: this.index, name: this.sensorName };
    return (
      this.controller?.getParasViewConnector(sensor, false, maxAge) ??
      this.pump?.getParasViewConnector(sensor, maxAge) ??
      EMPTY
    );
  }

  protected override write(sensor: SensorParas, changes: Partial<SensorParas>): Observable<true> {
    return (
      this.controller?.setParasViewConnector(sensor, changes) ??
      this.pump?.setParasViewConnector(sensor, changes) ??
      EMPTY
    );
  }

  protected override live(): Observable<Partial<SensorParas>>[] {
    if (this.pump) return [this.pump.connectActivityStates(this.copy, 50)];
    if (!this.controller) return [];
    return [
      this.controller.connectActivityStates(this.index, this.copy, 50),
      this.controller.connectActivityStatesOHM(this.index, this.copy),
    ];
  }
}

function offeredBy(device?: QuarvDevice): Offered {
  const isPump = dosingPumpSensor(device) !== undefined;
  const recording = device !== undefined && keepsMeasurements(device);
  const isLarge = !!device && isLargeController(device);
  return {
    properties: !isPump || recording,
    recording,
    description: isLarge,
    regulation: !isPump,
    waterChange: isLarge,
    maintenance: isLarge,
  };
}
