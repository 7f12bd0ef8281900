import { SensorType } from '@core/model/sensor-type';

/** What a calibration needs to know of its sensor. */
export interface CalibratedSensor {
  readonly resourceIndex: number;
  readonly sensorType: SensorType;
  readonly name: string;
  /** The fluids of both points, in the first unit of the type. */
  readonly calibrationDataValue1: number | null;
  readonly calibrationDataValue2: number | null;
}

/** Its reading depends on the temperature of the fluid, and its first point is taken in air. */
export const isConductance = (type: SensorType): boolean =>
  [SensorType.CONDUCTANCE_F, SensorType.CONDUCTANCE_S, SensorType.CONDUCTANCE_B].includes(type);

/** Where a device is with its calibration. */
export enum CalibrationState {
  IDLE,
  /** Begun, without a point yet. */
  CONFIGURATION,
  CALI1ACTIVE,
  CALI1DONE,
  CALI2ACTIVE,
  CALI2DONE,
  CALISAVE,
}

/** What a device tells of its calibration. */
export interface CalibrationParas {
  readonly state: CalibrationState | null;
  /** What the converter delivers for the probe now. */
  readonly actADC: number | null;
  /** How far its latest readings lie apart. */
  readonly maxADCDiff: number | null;
  /** Seconds after which the device gives up. */
  readonly timeout: number | null;
}

/** What the user enters for a calibration. */
export interface CalibrationEntry {
  calibrationDataValue1: number | null;
  calibrationDataValue2: number | null;
  /** How far the readings of a steady probe may lie apart. */
  calibrationTolerance: number;
  /** Of the fluid, in °C. */
  bufferTemp: number;
}
