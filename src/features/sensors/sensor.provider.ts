import {
  type Age,
  DeviceResources,
  type Extent,
  type Listed,
  numbered,
  type Resources,
} from '@app/feature/device-resources';
import { all } from '@app/feature/bound-rows';
import { isDosingPump } from '@core/model/family';
import { MeasurementSourceId } from '@core/model/logbook-records';
import type { QuarvDevice } from '@core/model/quarv-device';
import { getSensorColor } from '@core/model/sensor-color';
import { getSensorDescription, getTypeName } from '@core/model/sensor-descriptions';
import { SensorType } from '@core/model/sensor-type';
import { concat, filter, map, mergeMap, type Observable, of, switchMap, take } from 'rxjs';
import { PUMP_SENSOR_CODES, SENSOR_CODES, TOGETHER, TYPES } from './sensor-codes';
import { EMPTY_SENSOR, type SensorParas } from './sensor-model';
import { named } from './sensor-names';

/** All sensors are listed with their type, name and colour. */
interface Sensors extends Resources<SensorParas> {
  installed(): Observable<readonly SensorParas[]>;
}

/** An empty slot has no type, and a type that the app doesn't know has no description. */
const isTaken = ({ sensorType }: SensorParas) => !!getSensorDescription(sensorType);

/** The sensors of a controller. */
class ControllerSensors extends DeviceResources<SensorParas> implements Sensors {
  constructor(device: QuarvDevice) {
    super(device, { empty: EMPTY_SENSOR, rows: SENSOR_CODES, together: TOGETHER });
  }

  override installed(): Observable<readonly SensorParas[]> {
    return all(this.slots()).pipe(
      map((slots) => slots.filter(isTaken)),
      map((sensors) => named(sensors, this.device)),
    );
  }

  first(): Observable<SensorParas> {
    return concat(...this.slots()).pipe(
      filter(isTaken),
      take(1),
      mergeMap((sensor) => named([sensor], this.device)),
    );
  }

  private slots(): Observable<SensorParas>[] {
    const types = new DeviceResources(this.device, TYPES);
    return numbered<SensorParas>(this.device.sensorCount).map((slot) => types.read(slot, 'overview'));
  }

  /** The device keeps no names of the kind "Temperature 2": they follow from the sensors before. */
  override read(one: Listed<SensorParas>, extent: Extent, age?: Age): Observable<SensorParas> {
    const isSame = ({ resourceIndex }: Listed<SensorParas>) => resourceIndex === one.resourceIndex;
    const listed = one.name ? of(one) : this.installed().pipe(map((sensors) => sensors.find(isSame) ?? one));
    return listed.pipe(switchMap((sensor) => super.read(sensor, extent, age)));
  }
}

/** As old firmware has it: the sensor is on, and in °C. */
const PUMP_SENSOR: SensorParas = {
  ...EMPTY_SENSOR,
  sensorType: SensorType.TEMP,
  sensorID: MeasurementSourceId.TEMP_DODEV,
  decimals: [2, 1],
  color: getSensorColor(SensorType.TEMP, 0),
  Enabled: true,
};

/** The one temperature sensor of a dosing pump. */
class PumpSensor extends DeviceResources<SensorParas> implements Sensors {
  constructor(device: QuarvDevice) {
    const name = getTypeName(SensorType.TEMP, device);
    super(device, { empty: { ...PUMP_SENSOR, name }, rows: PUMP_SENSOR_CODES });
  }

  override installed() {
    return of([this.empty]);
  }
}

export const sensorsOf = (device: QuarvDevice): Sensors =>
  isDosingPump(device) ? new PumpSensor(device) : new ControllerSensors(device);
