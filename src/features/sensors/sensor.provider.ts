import { all, followRecord, readRecord, writeRecord } from '@app/feature/records';
import type { MaxAge } from '@core/link/quarv-device-provider';
import type { QuarvDevice } from '@core/model/quarv-device';
import { SensorType } from '@core/model/sensor-type';
import { map, type Observable } from 'rxjs';
import * as codes from './sensor-codes';
import { GetSensorColor } from './sensor-color';
import { GetSensorDescription } from './sensor-descriptions';
import { EMPTY_SENSOR, type SensorParas } from './sensor-model';

/** The sensors of a controller. */
export class QuarvDeviceProviderSensor {
  constructor(private readonly quarvdev: QuarvDevice) {}

  /** The sensors that are connected, with type, name and colour only. */
  getInstalledResources(): Observable<SensorParas[]> {
    const slots = Array.from({ length: this.quarvdev.m_SensorCount }, (_, index) =>
      readRecord(this.quarvdev, [codes.TYPE], index, slot(index)),
    );
    return all(slots).pipe(map((sensors) => this.named(sensors.filter(({ sensorType }) => isKnown(sensorType)))));
  }

  /** Reads one sensor: all of it, or what lists and tiles show. */
  getParasViewConnector(index: number, short = false, maxAge: MaxAge = false): Observable<SensorParas> {
    return readRecord(this.quarvdev, short ? codes.OVERVIEW : codes.ALL, index, slot(index), maxAge);
  }

  /** Writes what has changed of a sensor. */
  setParasViewConnector(index: number, sensor: SensorParas, changes: Partial<SensorParas>): Observable<true> {
    return writeRecord(this.quarvdev, codes.ALL, index, sensor, changes);
  }

  /** The readings and state of a sensor; `sensor` gives its record as it is now. */
  connectActivityStates(index: number, sensor: () => SensorParas, period = 100): Observable<Partial<SensorParas>> {
    return followRecord(this.quarvdev, codes.LIVE, index, sensor, period);
  }

  connectActivityStatesOHM(index: number, sensor: () => SensorParas, period = 6000): Observable<Partial<SensorParas>> {
    return followRecord(this.quarvdev, [codes.OPERATING_HOURS], index, sensor, period);
  }

  /** Numbers the sensors of each type. */
  private named(sensors: SensorParas[]): SensorParas[] {
    return sensors.map((sensor, i) => {
      const before = sensors.slice(0, i).filter(({ sensorType }) => sensorType === sensor.sensorType).length;
      const name = `${this.GetTypeName(sensor.sensorType)} ${before + 1}`;
      return { ...sensor, name, color: GetSensorColor(sensor.sensorType, before) };
    });
  }

  private GetTypeName(type: SensorType): string {
    const key = GetSensorDescription(type)?.pSensorDescriptionKey ?? '';
    return this.quarvdev.sensorDescriptionTranslations?.[key]?.NAME ?? key;
  }
}

const slot = (resourceIndex: number): SensorParas => ({ ...EMPTY_SENSOR, resourceIndex });

const isKnown = (type: SensorType): boolean => GetSensorDescription(type) !== undefined;
