import { all, type Resource } from '@app/feature/bound-rows';
import { type Age, DeviceResources, type Extent, type Listed, type Table } from '@app/feature/device-resources';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import type { QuarvDevice } from '@core/model/quarv-device';
import { SensorType } from '@core/model/sensor-type';
import { sensorsOf } from '@features/sensors/sensor.provider';
import { map, type Observable, switchMap } from 'rxjs';

interface TemperatureSensor extends Resource {
  readonly name: string;
  readonly isFahrenheit: boolean;
}

/** From how many degrees above its nominal value on a sensor lets the light get less. Differences are tenths of a kelvin. */
export interface TempDepLightRedPara extends Resource {
  /** There dimmable channels begin to get darker, and there they are darkest. */
  readonly dMin: number | null;
  readonly dMax: number | null;
  /** There the others are switched off. */
  readonly dShutOff: number | null;
  /** Null where there is no choice. */
  readonly sensorIndex: number | null;
  /** The device follows a sensor that it doesn't have: the first one is chosen in its place. */
  readonly isReplaced: boolean;
  readonly Temp_Sensors: readonly TemperatureSensor[];
}

const LIGHT_REDUCTION: Table<TempDepLightRedPara> = {
  empty: {
    resourceIndex: 0,
    dMin: null,
    dMax: null,
    dShutOff: null,
    sensorIndex: null,
    isReplaced: false,
    Temp_Sensors: [],
  },
  rows: [
    { code: 'TEMPDEPLIGHTRED_DELTATMIN', field: 'dMin' },
    { code: 'TEMPDEPLIGHTRED_DELTATMAX', field: 'dMax' },
    { code: 'TEMPDEPLIGHTRED_SENSORINDEX', field: 'sensorIndex' },
    { code: 'TEMPDEPLIGHTRED_DELTATSHUTOFF', field: 'dShutOff' },
  ],
};

class LightReduction extends DeviceResources<TempDepLightRedPara> {
  constructor(device: QuarvDevice) {
    super(device, LIGHT_REDUCTION);
  }

  override read(one: Listed<TempDepLightRedPara>, extent: Extent, age?: Age): Observable<TempDepLightRedPara> {
    return super.read(one, extent, age).pipe(
      switchMap((record) =>
        this.temperatureSensors(age).pipe(
          map((Temp_Sensors) => {
            const { sensorIndex } = record;
            const isReplaced =
              sensorIndex !== null && !Temp_Sensors.some(({ resourceIndex }) => resourceIndex === sensorIndex);
            const first = Temp_Sensors[0]?.resourceIndex ?? null;
            return { ...record, Temp_Sensors, isReplaced, sensorIndex: isReplaced ? first : sensorIndex };
          }),
        ),
      ),
    );
  }

  override write(record: TempDepLightRedPara, changes: Partial<TempDepLightRedPara>): Observable<true> {
    const { isReplaced, sensorIndex } = record;
    return super.write(record, isReplaced && sensorIndex !== null ? { sensorIndex, ...changes } : changes);
  }

  private temperatureSensors(age?: Age): Observable<TemperatureSensor[]> {
    const sensors = sensorsOf(this.device);
    return sensors.installed().pipe(
      map((installed) =>
        installed.filter(({ sensorType }) => [SensorType.TEMP, SensorType.AIRTEMP].includes(sensorType)),
      ),
      switchMap((installed) =>
        all(installed.map((one) => sensors.read(one, ['DisplayMode_Unit', 'description'], age))),
      ),
      map((read) =>
        read.map(({ resourceIndex, name, description, DisplayMode_Unit }) => ({
          resourceIndex,
          name: description ? `${name} (${description})` : name,
          isFahrenheit: DisplayMode_Unit === DEVICE_DEFS.DISPLAYMODE_FAHRENHEIT,
        })),
      ),
    );
  }
}

export const lightReductionOf = (device: QuarvDevice) => new LightReduction(device);
