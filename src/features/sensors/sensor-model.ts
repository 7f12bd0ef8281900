import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { SensorType } from '@core/model/sensor-type';

/**
 * One sensor and its settings. Settings are held in the first unit of the type, temperatures thus in °C; whoever shows them
 * converts them. Null stands for what the device doesn't have or hasn't told.
 */
export interface SensorParas {
  resourceIndex: number;
  sensorType: SensorType;
  /** Under which the logbook keeps its measurements. */
  sensorID: number | null;
  /** Worked out by the device instead of measured. */
  isVirtualSensor: boolean;
  /** The type's name and a number, as "Temperature 1". */
  name: string;
  /** In charts. */
  color: string;
  /** The user's own name for it. */
  description: string;

  /** The reading in each unit of the type. */
  actValue: readonly (number | null)[];
  /** Decimal places of the readings, where they are others than the type's. */
  decimals: readonly number[] | null;
  /** In which of the type's units the reading is shown. */
  DisplayMode_Unit: number;
  DisplayMode_ShowOnDisplay: boolean;
  operationHourMeter: number | null;
  /** By the device's own judgement. */
  isInAlarm: boolean | null;
  hasError: boolean | null;

  Enabled: boolean;
  RecordMeasurement: boolean;
  UseDynamicNominalValue: boolean;
  /** Counted from 0. */
  DynamicNominalValueChannel: number;
  /** What the channel delivers now. */
  dynamicNominalValue: number | null;
  /** Minutes. One value for all sensors of the device. */
  samplePeriod: number | null;
  signalFilter: number | null;

  nominalValue: number | null;
  hysteresis: number | null;
  coolingDiff: number | null;
  oneToTenMax: number | null;
  nightChangeEnabled: boolean;
  nightChangeChangeOf: number | null;
  nightChangeStart: string;
  nightChangeEnd: string;
  alarmEnabled: boolean;
  alarmDisableAtAWC: boolean;
  alarmShutoffController: boolean;
  alarmDeviation: number | null;
  summerSwitchingEnabled: boolean;
  summerSwitchingIntensity: number | null;

  /** The number of the temperature sensor that the reading is corrected by; 0: by the value below, in °C. */
  temperatureCompensationSensor: number;
  temperatureCompensationManualTemperature: number | null;
  /** The number of the conductivity sensor; 0: the value below, in PSU. */
  salinitySensor: number;
  salinityManualTemperature: number | null;
  densityOffset: number | null;

  /** 0 to 4. */
  operationModeController: number;
  offDuringFeedpause: boolean;
  pulse: string;
  pause: string;

  calibrationDataValue1: number | null;
  calibrationDataADC1: number | null;
  calibrationDataValue2: number | null;
  calibrationDataADC2: number | null;
}

export const EMPTY_SENSOR: SensorParas = {
  resourceIndex: 0,
  sensorType: SensorType.NONE,
  sensorID: null,
  isVirtualSensor: false,
  name: '',
  color: '',
  description: '',
  actValue: [null, null, null],
  decimals: null,
  DisplayMode_Unit: 0,
  DisplayMode_ShowOnDisplay: false,
  operationHourMeter: null,
  isInAlarm: null,
  hasError: null,
  Enabled: false,
  RecordMeasurement: false,
  UseDynamicNominalValue: false,
  DynamicNominalValueChannel: 0,
  dynamicNominalValue: null,
  samplePeriod: null,
  signalFilter: null,
  nominalValue: null,
  hysteresis: null,
  coolingDiff: null,
  oneToTenMax: null,
  nightChangeEnabled: false,
  nightChangeChangeOf: null,
  nightChangeStart: '',
  nightChangeEnd: '',
  alarmEnabled: false,
  alarmDisableAtAWC: false,
  alarmShutoffController: false,
  alarmDeviation: null,
  summerSwitchingEnabled: false,
  summerSwitchingIntensity: null,
  temperatureCompensationSensor: 0,
  temperatureCompensationManualTemperature: null,
  salinitySensor: 0,
  salinityManualTemperature: null,
  densityOffset: null,
  operationModeController: 0,
  offDuringFeedpause: false,
  pulse: '',
  pause: '',
  calibrationDataValue1: null,
  calibrationDataADC1: null,
  calibrationDataValue2: null,
  calibrationDataADC2: null,
};

/** A controller reports only types below this. */
export const SENSORTYPESCOUNT = 12;

/** The sensor measures a temperature, which can be shown in °F. */
const isTemperature = ({ sensorType }: Pick<SensorParas, 'sensorType'>): boolean =>
  sensorType === SensorType.TEMP || sensorType === SensorType.AIRTEMP;

type Shown = Pick<SensorParas, 'sensorType' | 'DisplayMode_Unit'>;

/** What is shown in salinity or in mg/L is regulated in the type's first unit, and placed on a gauge by it. */
export const gaugeUnit = (sensor: Shown): number => (isTemperature(sensor) ? sensor.DisplayMode_Unit : 0);

export const isFahrenheit = (sensor: Shown): boolean =>
  isTemperature(sensor) && sensor.DisplayMode_Unit === DEVICE_DEFS.DISPLAYMODE_FAHRENHEIT;
