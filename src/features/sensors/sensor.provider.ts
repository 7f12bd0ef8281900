import type { CodeRow } from '@app/feature/code-row';
import { providerFor } from '@app/feature/provider-for';
import { all, followRecord, readRecord, writeRecord } from '@app/feature/records';
import type { MaxAge } from '@core/link/quarv-device-provider';
import { isController } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { GetSensorDescription } from '@core/model/sensor-descriptions';
import { concat, defer, EMPTY, map, type Observable, takeWhile } from 'rxjs';
import * as codes from './sensor-codes';
import { EMPTY_SENSOR, type ListedSensor, type SensorParas } from './sensor-model';
import { named } from './sensor-names';

/** The sensors of a controller. */
export class QuarvDeviceProviderSensor {
  constructor(private readonly quarvdev: QuarvDevice) {}

  /** The connected sensors, with type, name and colour only. */
  getInstalledResources(): Observable<SensorParas[]> {
    return this.slots([codes.TYPE]).pipe(map((slots) => this.installed(slots)));
  }

  /** What people call each sensor, by its index: their own name for it or the generated one. */
  getDescriptions(): Observable<string[]> {
    return this.slots([codes.TYPE, codes.DESCRIPTION]).pipe(
      map((slots) => {
        const names = new Map(this.installed(slots).map(({ resourceIndex, name }) => [resourceIndex, name]));
        return slots.map(({ resourceIndex, description }) => description || (names.get(resourceIndex) ?? ''));
      }),
    );
  }

  /** Reads one sensor: all of it, or what lists and tiles show. */
  getParasViewConnector(sensor: ListedSensor, short = false, maxAge: MaxAge = false): Observable<SensorParas> {
    const { resourceIndex, name } = sensor;
    const rows = short ? codes.OVERVIEW : codes.ALL;
    return readRecord(this.quarvdev, rows, resourceIndex, { ...EMPTY_SENSOR, resourceIndex, name }, maxAge);
  }

  setParasViewConnector(sensor: SensorParas, changes: Partial<SensorParas>): Observable<true> {
    return writeRecord(this.quarvdev, codes.ALL, sensor.resourceIndex, sensor, changes);
  }

  /** What the sensor measures, in the unit in which it is shown at any time. */
  connectActivityStates(index: number, sensor: () => SensorParas, period = 100): Observable<Partial<SensorParas>> {
    return defer(() => {
      const unit = sensor().DisplayMode_Unit;
      const isShown = () => sensor().DisplayMode_Unit === unit;
      const readings = followRecord(this.quarvdev, codes.shownReadings(sensor()), index, sensor, period);
      const next = defer(() => (isShown() ? EMPTY : this.connectActivityStates(index, sensor, period)));
      return concat(readings.pipe(takeWhile(isShown)), next);
    });
  }

  connectActivityStatesOHM(index: number, sensor: () => SensorParas, period = 6000): Observable<Partial<SensorParas>> {
    return followRecord(this.quarvdev, [codes.OPERATING_HOURS], index, sensor, period);
  }

  private slots(rows: CodeRow<SensorParas>[]): Observable<SensorParas[]> {
    const slots = Array.from({ length: this.quarvdev.m_SensorCount }, (_, resourceIndex) =>
      readRecord(this.quarvdev, rows, resourceIndex, { ...EMPTY_SENSOR, resourceIndex }),
    );
    return all(slots);
  }

  /** An empty slot has no type, and a type that the app doesn't know has no description. */
  private installed(slots: SensorParas[]): SensorParas[] {
    return named(
      slots.filter(({ sensorType }) => GetSensorDescription(sensorType)),
      this.quarvdev,
    );
  }
}

/** The sensors of a controller; none for other devices. */
export const controllerSensors = providerFor(QuarvDeviceProviderSensor, isController);
