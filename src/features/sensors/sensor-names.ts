import type { QuarvDevice } from '@core/model/quarv-device';
import { GetSensorDescription } from '@core/model/sensor-descriptions';
import type { SensorType } from '@core/model/sensor-type';
import { GetSensorColor } from './sensor-color';
import type { SensorParas } from './sensor-model';

/** Numbers the sensors of each type, in their order, and gives each its own colour. */
export function named(sensors: readonly SensorParas[], device: QuarvDevice): SensorParas[] {
  return sensors.map((sensor, i) => {
    const before = sensors.slice(0, i).filter(({ sensorType }) => sensorType === sensor.sensorType).length;
    const name = `${GetTypeName(sensor.sensorType, device)} ${before + 1}`;
    return { ...sensor, name, color: GetSensorColor(sensor.sensorType, before) };
  });
}

export function GetTypeName(type: SensorType, device: QuarvDevice): string {
  const key = GetSensorDescription(type)?.pSensorDescriptionKey ?? '';
  return device.sensorDescriptionTranslations?.[key]?.NAME ?? key;
}
