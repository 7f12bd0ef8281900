import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { Family } from '@core/model/family';
import { SensorType } from '@core/model/sensor-type';
import type { DeviceState, Feature, Parameter } from '../device-types';
import { presentNominalValue } from './dynamic-nominal-values';

interface Sensor {
  type: SensorType;
  nominalValue: number;
  alarmDeviation: number;
  hysteresis: number;
  /** In each of the type's units. */
  readings: [number, number, number];
  /** How far the readings in the second and third unit move with the first. */
  slopes?: [number, number];
  /** With which calibration it comes. */
  curve: Curve;
  /** What the converter delivers of a probe that can be calibrated, which decides on its reading. */
  counts?: number;
  settings?: Partial<Record<Parameter, number>>;
}

/** A line through two points, each a value and what the converter delivers for it. */
type Curve = readonly [value1: number, counts1: number, value2: number, counts2: number];

const CURVE_CODES = [
  'SENSORPARA1_CAL1VALUE',
  'SENSORPARA1_CAL1ADC',
  'SENSORPARA1_CAL2VALUE',
  'SENSORPARA1_CAL2ADC',
] as const;

const TEMPERATURE = {
  type: SensorType.TEMP,
  alarmDeviation: 20,
  hysteresis: 20,
  slopes: [1.8, 0],
  curve: [200, 677, 300, 319],
  settings: {
    SENSORPARA1_DISPLAYMODE: 128,
    SENSORPARA1_NCVALUE: -10,
    SENSORPARA1_STARTTIME: 21 * 60,
    SENSORPARA1_ENDTIME: 7 * 60,
    SENSORPARA1_PARA2: 20,
    SENSORPARA1_PARA3: 5,
    SENSORPARA1_PARA5: 20,
  },
} satisfies Partial<Sensor>;

/** Switched on, and its measurements are recorded. */
const PROPERTIES = 3;

const PH_CURVE: Curve = [400, 101, 700, 506];

const SENSORS: Sensor[] = [
  { ...TEMPERATURE, nominalValue: 260, readings: [253, 775, 0] },
  {
    type: SensorType.PH,
    nominalValue: 820,
    alarmDeviation: 50,
    hysteresis: 10,
    readings: [812, 0, 0],
    curve: PH_CURVE,
    counts: 657,
    // It follows the plan of the second channel.
    settings: { SENSORPARA1_PROPS: PROPERTIES | 256 | (1 << 9) },
  },
  {
    type: SensorType.REDOX,
    nominalValue: 400,
    alarmDeviation: 100,
    hysteresis: 20,
    readings: [385, 0, 0],
    curve: [0, 531, 220, 648],
    counts: 736,
  },
  {
    type: SensorType.CONDUCTANCE_S,
    nominalValue: 530,
    alarmDeviation: 100,
    hysteresis: 5,
    readings: [530, 348, 10246],
    slopes: [0.7, 0.5],
    curve: [0, 10, 500, 512],
    counts: 542,
    settings: { SENSORPARA1_PARA3: 250 },
  },
  {
    type: SensorType.OXYGEN,
    nominalValue: 1000,
    alarmDeviation: 50,
    hysteresis: 50,
    readings: [985, 672, 0],
    slopes: [0.68, 0],
    curve: [0, 350, 1020, 750],
    settings: { SENSORPARA1_PARA3: 250, SENSORPARA1_PARA5: 350 },
  },
  {
    ...TEMPERATURE,
    nominalValue: 250,
    readings: [251, 772, 0],
    // A virtual sensor, as its first calibration point tells.
    settings: { ...TEMPERATURE.settings, SENSORPARA1_CAL1ADC: 4096 },
  },
];

const ALARM_ENABLED = 1;
const ALARM_STATE = 256;
const MOST_SENSORS = 32;
/** Under which the logbook keeps the readings of the first sensor. */
const FIRST_SOURCE = 101;

/** Sensors whose readings drift slowly, and that raise an alarm when they leave their band. */
export const sensors: Feature = (device) => {
  const count = Math.min(MOST_SENSORS, device.count('SENSORPARA1_SENSORTYPE'));
  const installed = SENSORS.slice(0, count);
  device.set(device.code('GETSENSORCOUNT'), count);
  device.set(device.code('MEASUREMENT_SAMPLEPERIOD'), 15);
  installed.forEach((sensor, i) => {
    install(device, sensor, i);
    device.shared.raise('SENSORALARMMASK', i, () => isSensorInAlarm(device, i));
  });
};

/** The one temperature sensor of a dosing pump, in hundredths of a degree. */
export const pumpTemperature: Feature = (device) => {
  device.set(device.code('MEASUREMENT_SAMPLEPERIOD'), 15);
  device.set(device.code('TEMPSENSOR_PROPS'), PROPERTIES);
  device.set(device.code('TEMPSENSOR_DISPLAYMODE'), 128);
  let seconds = 0;
  device.everySecond(() => seconds++);
  device.define(device.code('ACTTEMP'), () => Math.round(2540 + 20 * Math.sin(seconds / 30)));
};

/** What the converter delivers for a probe in a fluid of this value. An analyser's electrode measures the pH too. */
export function countsIn(fluid: number, index: number): number {
  const [value1, counts1, value2, counts2] = SENSORS[index]?.curve ?? PH_CURVE;
  return Math.round(counts1 + ((fluid - value1) * (counts2 - counts1)) / (value2 - value1));
}

export function isSensorInAlarm(device: DeviceState, index: number): boolean {
  const value = (parameter: Parameter) => Number(device.get(device.code(parameter, index)));
  const distance = Math.abs(value('SENSORPARA1_ACTVALUE') - presentNominalValue(device, index));
  return (value('SENSORPARA1_ALARMMODE') & ALARM_ENABLED) > 0 && distance > value('SENSORPARA1_ALARMDEVIATION');
}

/**
 * Whether a sensor wants the output with this function on: its alarm, or what heats until the reading has passed the nominal
 * value by half the hysteresis, and then not until it is as far below. What cools does the opposite. Nothing for other functions.
 */
export function isSensorControlOn(device: DeviceState, spf: number, index: number, wasOn?: boolean) {
  if (spf === DEFS.SPF_SENSORCONTROLALARM) return isSensorInAlarm(device, index);
  const heats = [DEFS.SPF_SENSORCONTROLUP, DEFS.SPF_SENSORCONTROLUP2, DEFS.SPF_PTC].some((one) => one === spf);
  if (!heats && spf !== DEFS.SPF_SENSORCONTROLDOWN) return undefined;
  const value = (parameter: Parameter) => Number(device.get(device.code(parameter, index)));
  const missing = (heats ? 1 : -1) * (presentNominalValue(device, index) - value('SENSORPARA1_ACTVALUE'));
  const isOutside = Math.abs(missing) > value('SENSORPARA1_HYST') / 2;
  return isOutside || wasOn === undefined ? missing > 0 : wasOn;
}

function install(device: DeviceState, sensor: Sensor, index: number): void {
  const code = (parameter: Parameter) => device.code(parameter, index);
  const set = (parameter: Parameter, value: number) => device.set(code(parameter), value);
  set('SENSORPARA1_SENSORTYPE', sensor.type);
  set('SENSORPARA1_SENSORID', FIRST_SOURCE + index);
  set('SENSORPARA1_PROPS', PROPERTIES);
  set('SENSORPARA1_ALARMMODE', ALARM_ENABLED);
  set('SENSORPARA1_DESVALUE', sensor.nominalValue);
  set('SENSORPARA1_ALARMDEVIATION', sensor.alarmDeviation);
  set('SENSORPARA1_HYST', sensor.hysteresis);
  set('SENSORPARA1_SIGNALFILTER', 3);
  CURVE_CODES.forEach((parameter, i) => set(parameter, sensor.curve[i]!));
  for (const [parameter, value] of Object.entries(sensor.settings ?? {})) set(parameter as Parameter, value);
  // Small controllers have no channel that a sensor could follow.
  if (!device.count('DYNAMICNOMINALVALUE1_SOURCETYPE')) set('SENSORPARA1_PROPS', PROPERTIES);

  let seconds = 0;
  device.everySecond(() => {
    seconds++;
    if (seconds % 60 === 0) set('SENSORPARA1_OHM', Number(device.get(code('SENSORPARA1_OHM'))) + 1);
  });

  const drift = () => Math.round((sensor.alarmDeviation / 10) * Math.sin(seconds / (30 + 7 * index)));
  // The offset of a temperature sensor, in tenths of a degree.
  const hasOffset = device.family === Family.Medrix4 && sensor.type === SensorType.TEMP;
  const [start, second, third] = sensor.readings;
  const offset = () => {
    if (sensor.counts) return readingOf(device, index, sensor.counts) - start;
    return hasOffset ? Number(device.get(code('SENSORPARA1_PARA4'))) : 0;
  };
  const move = follow(device, code('SENSORPARA1_ACTVALUE'), start, () => drift() + offset());
  const slopes = sensor.slopes ?? [0, 0];
  follow(device, code('SENSORPARA1_ACTVALUE1'), second, () => Math.round(slopes[0] * (move() - start)));
  follow(device, code('SENSORPARA1_ACTVALUE2'), third, () => Math.round(slopes[1] * (move() - start)));

  device.define(code('SENSORPARA1_ACTSTATE'), () => (isSensorInAlarm(device, index) ? ALARM_STATE : 0));
  device.define(code('SENSORPARA1_ACTDYNAMICNOMINALVALUE'), () => presentNominalValue(device, index));
}

/** By the calibration that the device holds now. */
function readingOf(device: DeviceState, index: number, counts: number): number {
  const [value1, counts1, value2, counts2] = CURVE_CODES.map((code) => Number(device.get(device.code(code, index))));
  return Math.round(value1! + ((counts - counts1!) * (value2! - value1!)) / (counts2! - counts1!));
}

/** A reading that moves around its start value, or from then on around what is written. */
function follow(device: DeviceState, code: number, start: number, movement: () => number): () => number {
  const read = () => start + movement();
  device.define(code, read, (written) => (start = Number(written) - movement()));
  return read;
}
