import type { QuarvDevice } from './quarv-device';
import { SensorType } from './sensor-type';

/** What all sensors of a type have in common. */
interface SensorDescription {
  readonly SensorType: SensorType;
  /** The key of the type's name among the texts. */
  readonly pSensorDescriptionKey: string;
  /** The units in which the type's readings can be shown. */
  readonly pUnit: readonly string[];
  /** For each unit the decimal places with which values travel. */
  readonly DesiredDecPart: readonly number[];
  readonly HystDecPart: number;
}

const { TEMP, PH, REDOX, CONDUCTANCE_F, CONDUCTANCE_S, CONDUCTANCE_B, HUMIDITY, AIRTEMP, OXYGEN, VOLTAGE } = SensorType;
const { KH, CALCIUM, MAGNESIUM, POTASSIUM, SODIUM, NITRATE } = SensorType;

const ROWS: [SensorType, string, units: string[], decimals: number[], hysteresisDecimals: number][] = [
  [TEMP, 'TEMPERATURE', ['°C', '°F'], [1, 1], 2],
  [PH, 'PH', ['pH'], [2], 2],
  [REDOX, 'REDOX', ['mV'], [0], 0],
  [CONDUCTANCE_F, 'COND_F', ['uS'], [0], 0],
  [CONDUCTANCE_S, 'COND_S', ['mS', 'PSU', 'kg/L'], [1, 1, 4], 1],
  [HUMIDITY, 'HUMIDITY', ['%'], [1], 1],
  [AIRTEMP, 'AIRTEMPERATURE', ['°C', '°F'], [1, 1], 1],
  [OXYGEN, 'OXYGEN', ['%', 'mg/L'], [1, 2], 1],
  [VOLTAGE, 'VOLTAGE', ['V'], [2], 2],
  [KH, 'KH', ['°dKH'], [1], 0],
  [CALCIUM, 'CALCIUM', ['mg/L'], [0], 0],
  [MAGNESIUM, 'MAGNESIUM', ['mg/L'], [0], 0],
  [POTASSIUM, 'POTASSIUM', ['mg/L'], [0], 0],
  [SODIUM, 'SODIUM', ['mg/L'], [0], 0],
  [NITRATE, 'NITRATE', ['mg/L'], [0], 1],
  [CONDUCTANCE_B, 'COND_B', ['mS'], [2], 2],
];

const SensorDescriptionArray: readonly SensorDescription[] = ROWS.map(
  ([SensorType, pSensorDescriptionKey, pUnit, DesiredDecPart, HystDecPart]) => ({
    SensorType,
    pSensorDescriptionKey,
    pUnit,
    DesiredDecPart,
    HystDecPart,
  }),
);

/** None for an empty slot and for a type that the app doesn't know. */
export const getSensorDescription = (type: SensorType): SensorDescription | undefined =>
  SensorDescriptionArray.find(({ SensorType }) => SensorType === type);

/** The decimal places with which a reading is shown in one of the type's units. */
export function getDecPartForView(type: SensorType, unit: number): number {
  // A density travels more exactly than it can be measured.
  if (type === CONDUCTANCE_S && unit === 2) return 3;
  return getSensorDescription(type)?.DesiredDecPart[unit] ?? 0;
}

/** The type's name in the user's language. */
export function getTypeName(type: SensorType, { sensorDescriptionTranslations }: QuarvDevice): string {
  const key = getSensorDescription(type)?.pSensorDescriptionKey ?? '';
  return sensorDescriptionTranslations?.[key]?.NAME ?? key;
}
