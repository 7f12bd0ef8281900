import { providerFor } from '@app/feature/provider-for';
import { followRecord } from '@app/feature/records';
import { type MiscAlarms, readMiscAlarms, resourcesIn } from '@core/model/alarm-masks';
import type { Parameter } from '@core/model/codes/parameter';
import { isLuminaire } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { controllerSensors } from '@features/sensors/sensor.provider';
import { map, type Observable, of, switchMap } from 'rxjs';

/** In units of 10 ms. */
const PERIOD = 150;

/**
 * What is in alarm on a controller or dosing pump: told anew with every answer, for as long as one listens. Resources are
 * told by their index.
 */
export class QuarvDeviceProviderAlarms {
  constructor(private readonly quarvdev: QuarvDevice) {}

  connectAlarmMisc(period = PERIOD): Observable<MiscAlarms> {
    return this.follow('MISCALARMMASK', period).pipe(
      map((mask) => readMiscAlarms(mask, this.quarvdev.m_FlowSensorCount)),
    );
  }

  connectAlarmDosingPumpsAlarm(period = PERIOD): Observable<number[]> {
    return this.follow('DOSERALARMMASK', period).pipe(map(resourcesIn));
  }

  connectAlarmDosingPumpsWarning(period = PERIOD): Observable<number[]> {
    return this.follow('DOSERWARNINGMASK', period).pipe(map(resourcesIn));
  }

  connectAlarmLevelControls(period = PERIOD): Observable<number[]> {
    return this.follow('LEVELCONTROLARMMASK', period).pipe(map(resourcesIn));
  }

  /** With their names. The temperature sensor of a dosing pump raises no alarm here. */
  connectAlarmSensors(period = PERIOD): Observable<{ resourceIndex: number; name: string }[]> {
    const sensors = controllerSensors(this.quarvdev);
    if (!sensors) return of([]);
    const inAlarm = this.follow('SENSORALARMMASK', period).pipe(map(resourcesIn));
    return sensors
      .getInstalledResources()
      .pipe(
        switchMap((installed) =>
          inAlarm.pipe(map((alarms) => installed.filter(({ resourceIndex }) => alarms.includes(resourceIndex)))),
        ),
      );
  }

  private follow(code: Parameter, period: number): Observable<number> {
    const row = { code, field: 'mask' } as const;
    return followRecord(this.quarvdev, [row], 0, () => ({ mask: 0 }), period).pipe(map(({ mask = 0 }) => mask));
  }
}

/** Luminaires raise none. */
export const alarmsOf = providerFor(QuarvDeviceProviderAlarms, (device) => !isLuminaire(device));
