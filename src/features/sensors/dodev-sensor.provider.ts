import type { CodeRow } from '@app/feature/code-row';
import { providerFor } from '@app/feature/provider-for';
import { followRecord, readRecord, writeRecord } from '@app/feature/records';
import type { MaxAge } from '@core/link/quarv-device-provider';
import { keepsMeasurements } from '@core/model/device-abilities';
import { isDosingPump } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { SensorType } from '@core/model/sensor-type';
import { type Observable, of } from 'rxjs';
import { displayMode, properties, SAMPLE_PERIOD } from './sensor-codes';
import { EMPTY_SENSOR, type ListedSensor, type SensorParas } from './sensor-model';
import { named } from './sensor-names';

/** The logbook's number for the temperature of a dosing pump. */
const TEMP_DODEV = 0;

/** Old firmware tells nothing but the reading: the sensor is on, and in °C. */
const PUMP_SENSOR: SensorParas = {
  ...EMPTY_SENSOR,
  sensorType: SensorType.TEMP,
  sensorID: TEMP_DODEV,
  decimals: [2, 1],
  Props: { ...EMPTY_SENSOR.Props, Enabled: true },
};

const READING: CodeRow<SensorParas> = {
  code: 'ACTTEMP',
  fields: ['m_ActValue'],
  read({ data = NaN }) {
    const celsius = data / 100;
    // Without a probe the pump reports a temperature that no tank has.
    const isReading = celsius > -20 && celsius < 60;
    return { m_ActValue: isReading ? [celsius, celsius * 1.8 + 32, null] : [null, null, null] };
  },
};

const CODES: CodeRow<SensorParas>[] = [
  { code: 'TEMPSENSOR_PROPS', when: keepsMeasurements, ...properties },
  SAMPLE_PERIOD,
  { code: 'TEMPSENSOR_DISPLAYMODE', when: keepsMeasurements, ...displayMode },
  READING,
];

/** The one temperature sensor of a dosing pump. */
export class QuarvDeviceDodevProviderSensor {
  constructor(private readonly quarvdev: QuarvDevice) {}

  getInstalledResources(): Observable<SensorParas[]> {
    return of(keepsMeasurements(this.quarvdev) ? named([PUMP_SENSOR], this.quarvdev) : []);
  }

  getParasViewConnector({ name }: ListedSensor, maxAge: MaxAge = false): Observable<SensorParas> {
    return readRecord(this.quarvdev, CODES, 0, { ...PUMP_SENSOR, name }, maxAge);
  }

  setParasViewConnector(sensor: SensorParas, changes: Partial<SensorParas>): Observable<true> {
    return writeRecord(this.quarvdev, CODES, 0, sensor, changes);
  }

  connectActivityStates(sensor: () => SensorParas, period = 100): Observable<Partial<SensorParas>> {
    return followRecord(this.quarvdev, [READING], 0, sensor, period);
  }
}

/** The temperature sensor of a dosing pump; none for other devices. */
export const dosingPumpSensor = providerFor(QuarvDeviceDodevProviderSensor, isDosingPump);
