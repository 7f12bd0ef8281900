import type { QuarvDevice } from '@core/model/quarv-device';
import { getSensorColor } from '@core/model/sensor-color';
import { getTypeName } from '@core/model/sensor-descriptions';
import type { SensorParas } from './sensor-model';

/** Numbers the sensors of each type, in their order, and gives each its own colour. */
export function named(sensors: readonly SensorParas[], device: QuarvDevice): SensorParas[] {
  return sensors.map((sensor, i) => {
    const before = sensors.slice(0, i).filter(({ sensorType }) => sensorType === sensor.sensorType).length;
    const name = `${getTypeName(sensor.sensorType, device)} ${before + 1}`;
    return { ...sensor, name, color: getSensorColor(sensor.sensorType, before) };
  });
}
