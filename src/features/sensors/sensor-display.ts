import type { Unit } from '@app/forms';
import { getSensorDescription, getDecPartForView } from '@core/model/sensor-descriptions';
import { isFahrenheit, type SensorParas } from './sensor-model';

// Readings are shown in the unit that the user has chosen. Settings follow it only to °F: everything else is regulated in the
// first unit of its type.

const unitOf = ({ sensorType, DisplayMode_Unit }: SensorParas): string =>
  getSensorDescription(sensorType)?.pUnit[DisplayMode_Unit] ?? '';

export const readingOf = ({ actValue, DisplayMode_Unit }: SensorParas): number | null =>
  actValue[DisplayMode_Unit] ?? null;

export const readingUnit = (sensor: SensorParas): Unit => ({
  text: unitOf(sensor),
  decimals: sensor.decimals?.[sensor.DisplayMode_Unit] ?? getDecPartForView(sensor.sensorType, sensor.DisplayMode_Unit),
});

/** The unit of what is added to the nominal value or taken from it. */
export function differenceUnit(sensor: SensorParas): Unit {
  const decimals = getDecPartForView(sensor.sensorType, 0);
  if (isFahrenheit(sensor)) return { text: '°F', decimals, factor: 1.8 };
  return { text: getSensorDescription(sensor.sensorType)?.pUnit[0] ?? '', decimals };
}

/** The unit of the nominal value, and of what is compared with it. */
export function nominalUnit(sensor: SensorParas): Unit {
  return isFahrenheit(sensor) ? { ...differenceUnit(sensor), offset: 32 } : differenceUnit(sensor);
}

export function hysteresisUnit(sensor: SensorParas): Unit {
  return { ...differenceUnit(sensor), decimals: getSensorDescription(sensor.sensorType)?.HystDecPart };
}
