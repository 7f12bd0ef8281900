import { SensorType } from '@core/model/sensor-type';
import type { SensorParas } from './sensor-model';
import { presentNominal } from './sensor-scale';

/** Between which values a socket switches that follows the sensor. */
interface SwitchPoints {
  /** The key of the socket's function. */
  text: string;
  lower: number;
  upper: number;
}

/** The switch points that follow from a sensor's settings, in their unit. */
export function switchPoints(sensor: SensorParas): SwitchPoints[] {
  const [nominal, hysteresis] = [presentNominal(sensor) ?? 0, sensor.hysteresis ?? 0];
  const [half, sixth] = [hysteresis / 2, hysteresis / 6];
  const isTemp = sensor.sensorType === SensorType.TEMP;
  // Cooling begins above the range in which heating ends.
  const cooling = isTemp ? hysteresis + (sensor.coolingDiff ?? 0) : 0;

  const controls: SwitchPoints[] = isTemp
    ? [
        { text: 'SHARED.SPF_PARAMS.HEATER', lower: nominal - half, upper: nominal + sixth },
        { text: 'SHARED.SPF_PARAMS.BOTTOM_HEATER', lower: nominal - sixth, upper: nominal + half },
        { text: 'SHARED.SPF_PARAMS.COOLER', lower: nominal + cooling - half, upper: nominal + cooling },
      ]
    : [
        { text: 'SHARED.SPF_PARAMS.INCREASE', lower: nominal - half, upper: nominal },
        { text: 'SHARED.SPF_PARAMS.DECREASE', lower: nominal, upper: nominal + half },
      ];
  return sensor.alarmEnabled ? [...controls, alarm(sensor, nominal, half, cooling)] : controls;
}

/** The night change widens the range to its side. */
function alarm(sensor: SensorParas, nominal: number, half: number, cooling: number): SwitchPoints {
  const distance = (sensor.alarmDeviation ?? 0) + half;
  const night = sensor.nightChangeEnabled ? (sensor.nightChangeChangeOf ?? 0) : 0;
  return {
    text: 'SHARED.SPF_PARAMS.ALARM',
    lower: nominal - distance + Math.min(0, night),
    upper: nominal + distance + cooling + Math.max(0, night),
  };
}
