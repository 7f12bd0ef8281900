import { computed, inject, Injectable } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, filter, map, of, switchMap, take } from 'rxjs';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { readBeside } from '@app/feature/read-beside';
import { whileShown } from '@app/navigation/shown';
import { Alerts } from '@app/services/alerts';
import { SettingsProvider } from '@app/services/settings';
import { keepsMeasurements } from '@core/model/device-abilities';
import { isDosingPump, isLargeController } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { SensorType } from '@core/model/sensor-type';
import { kindOfChannel } from '@features/dynamic-nominal-value/channel.provider';
import type { SensorParas } from './sensor-model';
import { sensorsOf } from './sensor.provider';
import { type Channel, misfitOf, type Offered, sensorRules } from './sensor-rules';

/** Sensors whose readings depend on the temperature, and so on another sensor. */
const CORRECTED = [SensorType.CONDUCTANCE_F, SensorType.CONDUCTANCE_S, SensorType.OXYGEN];

/** The sensor that a group of tabs edits: one of a controller, or that of a dosing pump. */
@Injectable()
export class SensorTabsProvider extends DeviceRecordEditor<SensorParas> {
  private readonly settings = inject(SettingsProvider).allSettings;
  private readonly alerts = inject(Alerts);
  private readonly type = computed(() => this.copy().sensorType);

  readonly expertMode = computed(() => this.settings().ExpertMode);
  readonly limits = computed(() => {
    const { sensor } = getValidationParas(this.device);
    return sensor[this.type()] ?? sensor[SensorType.TEMP]!;
  });
  readonly offered = offeredBy(this.device);

  /** The chosen channel, once the device has told for which kind of sensor its values are. */
  private readonly channel = readBeside<Channel | undefined>(
    toObservable(computed(() => (this.isChannelShown() ? this.copy().DynamicNominalValueChannel : undefined))).pipe(
      filter((index) => index !== undefined),
      switchMap((index) => kindOfChannel(this.device, index).pipe(map((kind) => ({ index, kind })))),
      whileShown(),
    ),
    undefined,
  );
  readonly details = this.formFor(
    sensorRules(this.limits, this.offered, this.expertMode, (sensor) => misfitOf(sensor, this.channel())),
  );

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
    super(sensorsOf);
  }

  private isChannelShown(): boolean {
    return this.known() && this.expertMode() && this.offered.dynamicNominalValue;
  }

  /** What changes the sensor beside the page would leave in doubt what is edited there: people save or discard that first. */
  async isSettled(): Promise<boolean> {
    if (!this.changed()) return true;
    await this.alerts.tell('SENSORS.VIEW_DETAILS.CALIBRATION.SETTINGS_MODIFIED.MESSAGE');
    return false;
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
