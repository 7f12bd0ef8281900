import type { Measured, ResourceSource } from '@app/feature/resource-lists';
import { keepsMeasurements } from '@core/model/device-abilities';
import type { QuarvDevice } from '@core/model/quarv-device';
import { getDecPartForView, getSensorDescription } from '@core/model/sensor-descriptions';
import type { SensorParas } from './sensor-model';
import { sensorsOf } from './sensor.provider';

/** The sensors for lists of other features. */
export const listedSensors: ResourceSource<SensorParas> = {
  resources: sensorsOf,
  measuredBy: ['DisplayMode_Unit', 'sensorID', 'isVirtualSensor'] satisfies (keyof SensorParas)[],
  measured,
};

/** A virtual sensor repeats what others measure, and is kept nowhere. */
function measured(sensor: SensorParas, device: QuarvDevice): Measured | undefined {
  const { sensorType, sensorID, isVirtualSensor, color } = sensor;
  const { pUnit, DesiredDecPart } = getSensorDescription(sensorType) ?? {};
  if (sensorID === null || isVirtualSensor || !pUnit || !DesiredDecPart || !keepsMeasurements(device)) return undefined;
  return {
    source: sensorID,
    units: pUnit,
    decimals: DesiredDecPart,
    shownDecimals: pUnit.map((_, unit) => getDecPartForView(sensorType, unit)),
    shownUnit: sensor.DisplayMode_Unit,
    color,
  };
}
