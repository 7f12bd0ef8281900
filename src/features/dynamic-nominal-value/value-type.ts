import type { Unit } from '@app/forms';
import { getSensorDescription } from '@core/model/sensor-descriptions';
import { SensorType } from '@core/model/sensor-type';

const { TEMP, PH, REDOX, CONDUCTANCE_F, CONDUCTANCE_S, CONDUCTANCE_B, HUMIDITY, AIRTEMP, OXYGEN, VOLTAGE } = SensorType;

/** What a channel can be for, in the order in which it is offered. */
export const SENSOR_TYPES: readonly SensorType[] = [
  TEMP,
  PH,
  REDOX,
  CONDUCTANCE_F,
  CONDUCTANCE_S,
  CONDUCTANCE_B,
  HUMIDITY,
  AIRTEMP,
  OXYGEN,
  VOLTAGE,
];

/** In which type's unit values are told: a channel without a type, or with one that nobody knows, holds temperatures. */
export const valueType = (type: number): SensorType => (SENSOR_TYPES.includes(type) ? type : TEMP);

/** Values stay in the type's first unit. */
export function valueUnit(type: number): Unit & { decimals: number } {
  const { pUnit, DesiredDecPart } = getSensorDescription(valueType(type))!;
  return { text: pUnit[0]!, decimals: DesiredDecPart[0]! };
}
