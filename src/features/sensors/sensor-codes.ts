import { type CodeRow, namesFrom, type SeveralFields } from '@app/feature/code-row';
import { duration, hoursRun } from '@app/feature/durations';
import { packed } from '@app/feature/packed';
import { ScaleValue, UnscaleValue } from '@core/link/scale-value';
import { GENERIC_DEFS } from '@core/model/codes/generic-defs';
import type { Parameter } from '@core/model/codes/parameter';
import { keepsMeasurements } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { GetSensorDescription } from '@core/model/sensor-descriptions';
import { SensorType } from '@core/model/sensor-type';
import { gaugeUnit, GetPropsWord, type SensorParas, SENSORTYPESCOUNT, SetPropsWord } from './sensor-model';

type Row = CodeRow<SensorParas>;

const { TEMP, AIRTEMP, CONDUCTANCE_F, CONDUCTANCE_S, CONDUCTANCE_B, OXYGEN } = SensorType;

/** The parameters of each sensor lie in one block, what it measures in another. */
const settings = { at: 'm_SensorResourceInfo' } as const;
const states = { at: 'm_SensorStateResourceInfo' } as const;

/** Settings travel in the first unit of the sensor's type. */
const decimals = ({ sensorType }: SensorParas): number => GetSensorDescription(sensorType)?.DesiredDecPart[0] ?? 0;
const hysteresisDecimals = ({ sensorType }: SensorParas): number => GetSensorDescription(sensorType)?.HystDecPart ?? 0;

export const TYPE: Row = {
  ...settings,
  code: 'SENSORPARA1_SENSORTYPE',
  fields: ['sensorType'],
  read: ({ data = 0 }) => ({ sensorType: data < SENSORTYPESCOUNT ? data : SensorType.NONE }),
  write: ({ sensorType }) => sensorType,
};

/** Without the type nobody knows what the rows below mean: a nominal value of 260 may be 26.0 °C. */
const KNOWN_TYPE: Row = { ...TYPE, required: true };

const NOMINAL_VALUE: Row = { ...settings, code: 'SENSORPARA1_DESVALUE', field: 'nominalValue', decimals };
const ALARM_DEVIATION: Row = { ...settings, code: 'SENSORPARA1_ALARMDEVIATION', field: 'alarmDeviation', decimals };

/** In which unit a sensor is shown, and whether the device's own display shows it. */
export const displayMode = packed<SensorParas>({ DisplayMode_Unit: [0, 7], DisplayMode_ShowOnDisplay: 7 });

const FIRST_ADC: Row = {
  ...settings,
  code: 'SENSORPARA1_CAL1ADC',
  fields: ['calibrationDataADC1', 'isVirtualSensor'],
  // Real converters have 12 bits.
  read: ({ data = 0 }) => ({ calibrationDataADC1: data, isVirtualSensor: data >> 12 !== 0 }),
  write: ({ calibrationDataADC1 }) => calibrationDataADC1 ?? undefined,
};

/** Tells whether the alarm below can be raised at all. */
const ALARM_MODE: Row = {
  ...settings,
  code: 'SENSORPARA1_ALARMMODE',
  ...packed<SensorParas>({ alarmEnabled: 0, alarmShutoffController: 1, alarmDisableAtAWC: 2 }),
};

const STATE: Row = {
  ...states,
  code: 'SENSORPARA1_ACTSTATE',
  fields: ['isInAlarm', 'hasError'],
  read: ({ data = 0 }) => ({ isInAlarm: (data & 256) !== 0, hasError: (data & 512) !== 0 }),
};

/** Switches that share one word. A controller gets it with every save. */
export const properties: SeveralFields<SensorParas> & Pick<Row, 'always'> = {
  always: true,
  fields: ['Props'],
  read: ({ data = 0 }) => ({ Props: SetPropsWord(data) }),
  write: ({ Props }) => (Props.DynamicNominalValueChannel ? GetPropsWord(Props) : undefined),
};

const DISPLAY_MODE: Row = { ...settings, code: 'SENSORPARA1_DISPLAYMODE', ...displayMode };
const PROPERTIES: Row = { ...settings, code: 'SENSORPARA1_PROPS', ...properties };
export const DESCRIPTION: Row = {
  code: 'DESCRIPTIONS_START',
  at: namesFrom(GENERIC_DEFS.CODE_GENERIC_DESCRIPTIONS_SENSOR_OFFSET),
  field: 'description',
};

/** Each family tells in its own way under which number the logbook keeps a sensor's measurements. */
const LOGBOOK_SOURCE: Row[] = [
  {
    ...settings,
    code: 'SENSORPARA1_SENSORID',
    field: 'sensorID',
    when: (device) => device.family === Family.Medrix4 && keepsMeasurements(device),
  },
  {
    code: 'SENSORPARA1_SENSORID',
    at: (index) => index,
    field: 'sensorID',
    when: (device) => device.family === Family.Medrix3 && keepsMeasurements(device),
  },
  {
    ...settings,
    code: 'SENSORPARA1_SENSORTYPE',
    field: 'sensorID',
    when: (device) => device.family === Family.MedrixMini && keepsMeasurements(device),
  },
];

/** One for all sensors of the device. */
export const SAMPLE_PERIOD: Row = {
  code: 'MEASUREMENT_SAMPLEPERIOD',
  field: 'm_SamplePeriod',
  when: keepsMeasurements,
};

const reading = (unit: number, code: Parameter): Row => ({
  ...states,
  code,
  fields: ['m_ActValue'],
  read({ data }, { sensorType, m_ActValue }) {
    const places = GetSensorDescription(sensorType)?.DesiredDecPart[unit];
    if (data === undefined || places === undefined) return {};
    return { m_ActValue: m_ActValue.with(unit, UnscaleValue(data, places)) };
  },
});

/** In each unit of the type; the others stay empty. */
const READINGS: readonly Row[] = [
  reading(0, 'SENSORPARA1_ACTVALUE'),
  reading(1, 'SENSORPARA1_ACTVALUE1'),
  reading(2, 'SENSORPARA1_ACTVALUE2'),
];

/** The readings that a sensor's figure and gauge show, and what the device says of them. */
export const shownReadings = (sensor: SensorParas): readonly Row[] => [
  STATE,
  ...READINGS.filter((_, unit) => unit === sensor.DisplayMode_Unit || unit === gaugeUnit(sensor)),
];

export const OPERATING_HOURS: Row = { ...states, code: 'SENSORPARA1_OHM', ...hoursRun('operationHourMeter') };

/** What lists and tiles show of a sensor. */
export const OVERVIEW: readonly Row[] = [
  KNOWN_TYPE,
  NOMINAL_VALUE,
  ALARM_MODE,
  ALARM_DEVIATION,
  DISPLAY_MODE,
  FIRST_ADC,
  PROPERTIES,
  DESCRIPTION,
  STATE,
  ...READINGS,
];

/** All of a sensor, in the order in which a controller wants its settings. */
export const ALL: readonly Row[] = [
  KNOWN_TYPE,
  ...LOGBOOK_SOURCE,
  NOMINAL_VALUE,
  { ...settings, code: 'SENSORPARA1_NCENABLED', field: 'nightChangeEnabled', as: 'flag' },
  { ...settings, code: 'SENSORPARA1_NCVALUE', field: 'nightChangeChangeOf', decimals },
  { ...settings, code: 'SENSORPARA1_STARTTIME', field: 'nightChangeStart_ISO8601', as: 'time' },
  { ...settings, code: 'SENSORPARA1_ENDTIME', field: 'nightChangeEnd_ISO8601', as: 'time' },
  { ...settings, code: 'SENSORPARA1_HYST', field: 'hysteresis', decimals: hysteresisDecimals },
  ALARM_MODE,
  ALARM_DEVIATION,
  { ...settings, code: 'SENSORPARA1_PARA1', field: 'summerSwitchingEnabled', as: 'flag' },
  byType('SENSORPARA1_PARA2', [
    [[TEMP], 'summerSwitchingIntensity', 0],
    [[CONDUCTANCE_F, CONDUCTANCE_S, CONDUCTANCE_B, OXYGEN], 'temperatureCompensationSensor', 0],
  ]),
  byType('SENSORPARA1_PARA3', [
    [[TEMP], 'coolingDiff', 1],
    [[CONDUCTANCE_F, CONDUCTANCE_S, CONDUCTANCE_B, OXYGEN], 'temperatureCompensationManualTemperature', 1],
  ]),
  { ...settings, code: 'SENSORPARA1_PARA4', field: 'salinitySensor' },
  byType('SENSORPARA1_PARA5', [
    [[TEMP, AIRTEMP], 'oneToTenMax', 1],
    [[CONDUCTANCE_S], 'densityOffset', 4],
    [[OXYGEN], 'salinityManualTemperature', 1],
  ]),
  DISPLAY_MODE,
  { ...settings, code: 'SENSORPARA1_PULSEWIDTH', ...duration('pulse_ISO8601') },
  { ...settings, code: 'SENSORPARA1_PAUSEWIDTH', ...duration('pause_ISO8601') },
  { ...settings, code: 'SENSORPARA1_CAL1VALUE', field: 'calibrationDataValue1', decimals },
  { ...settings, code: 'SENSORPARA1_CAL2VALUE', field: 'calibrationDataValue2', decimals },
  FIRST_ADC,
  { ...settings, code: 'SENSORPARA1_CAL2ADC', field: 'calibrationDataADC2' },
  { ...settings, code: 'SENSORPARA1_SIGNALFILTER', field: 'signalFilter' },
  {
    ...settings,
    code: 'SENSORPARA1_CONTROLLINGMODE',
    ...packed<SensorParas>({ operationModeController: [0, 3], offDuringFeedpause: 3 }),
  },
  OPERATING_HOURS,
  SAMPLE_PERIOD,
  PROPERTIES,
  DESCRIPTION,
  STATE,
  ...READINGS,
];

/** Of both points of a sensor's calibration line what the converter delivers, and the value that it stands for. */
export interface CalibrationData {
  ADC1?: number;
  ADC2?: number;
  Value1?: number;
  Value2?: number;
}

/** The second sensor of a Medrix3 is built in and has a calibration of its own beside that of the block. */
const builtIn = (index: number): number => (index === 1 ? 0 : -1);

/** Calibration data travels as it is. */
export const CALIBRATION: readonly CodeRow<CalibrationData>[] = [
  { code: 'CAL1ADC_TEMP1', at: builtIn, field: 'ADC1' },
  { code: 'CAL2ADC_TEMP1', at: builtIn, field: 'ADC2' },
  { ...settings, code: 'SENSORPARA1_CAL1ADC', field: 'ADC1' },
  { ...settings, code: 'SENSORPARA1_CAL2ADC', field: 'ADC2' },
  { ...settings, code: 'SENSORPARA1_CAL1VALUE', field: 'Value1' },
  { ...settings, code: 'SENSORPARA1_CAL2VALUE', field: 'Value2' },
];

/** What a temperature sensor adds to its reading. */
export const OFFSET: CodeRow<{ offset: number }> = {
  ...settings,
  code: 'SENSORPARA1_PARA4',
  field: 'offset',
  decimals: () => 1,
};

type NumberField = { [F in keyof SensorParas]: SensorParas[F] extends number | null ? F : never }[keyof SensorParas];

/** A parameter that holds another setting for each type of sensor, and for others none. */
function byType(code: Parameter, kinds: [types: SensorType[], field: NumberField, places: number][]): Row {
  const kindOf = ({ sensorType }: SensorParas) => kinds.find(([types]) => types.includes(sensorType));
  return {
    ...settings,
    code,
    fields: kinds.map(([, field]) => field),
    read({ data }, sensor) {
      const [, field, places = 0] = kindOf(sensor) ?? [];
      return field && data !== undefined ? { [field]: UnscaleValue(data, places) } : {};
    },
    write(sensor) {
      const [, field, places = 0] = kindOf(sensor) ?? [];
      const value = field && sensor[field];
      return typeof value === 'number' ? ScaleValue(value, places) : undefined;
    },
  };
}
