import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { getDecPartForView, getSensorDescription } from '@core/model/sensor-descriptions';
import { SensorType } from '@core/model/sensor-type';
import {
  type AnalyserPara,
  type AnalyserValue,
  EMPTY_ANALYSER,
  goodRange,
  type Status,
  statusOf,
} from '../analyser-model';
import type { Driving } from '../driven-outputs';
import type { IonWardenPELSensorData } from './pel-sensor';

/** The places for ions. Any of them may be empty, and the others keep their numbers then. */
export const SLOTS = [0, 1, 2, 3, 4] as const;
export type Slot = (typeof SLOTS)[number];

/** What the analyser has for each ion. Concentrations are in mg/L. */
interface IonWardenSensorPara {
  sensorType: SensorType;
  sensorActive: boolean;
  nominalValue: number | null;
  alarmEnabled: boolean;
  /** Nothing is regulated by a value that is in alarm. */
  alarmControlOff: boolean;
  alarmLowerThreshold: number | null;
  alarmUpperThreshold: number | null;
  /** Added to each result. */
  offset: number | null;
  /** A result that differs by more from the last one is measured again. As the device counts it: see `doubleCheckUnit`. */
  doubleCheck: number | null;
  actValue: number | null;
  /** mV by which the sensor's voltage has changed between both reference fluids. */
  sensorPerformanceDelta: number | null;
}

/** Each field once for each slot: `nominalValue2` is that of the third one. */
type OfEachSlot<T> = { [Field in keyof T & string as `${Field}${Slot}`]: T[Field] };

/** The analyser of up to five ions. */
export interface IonWardenPara extends AnalyserPara, OfEachSlot<IonWardenSensorPara> {
  highPrecisionMode: boolean;
  /** The dosing pumps of both reference fluids, counted from 0. */
  pumpChannelReferenceA: number | null;
  pumpChannelReferenceB: number | null;
  /** Minutes until the measurement ends. */
  remainingMeasurementTime: number;
  /** Percent. */
  sensorPerformance: number | null;
  /** The slots in which the sensor measures badly. */
  badSensors: readonly number[];
  /** The sensor in use, and those before it. */
  pelSensorData: readonly IonWardenPELSensorData[];
}

const EMPTY_SLOT: IonWardenSensorPara = {
  sensorType: SensorType.NONE,
  sensorActive: true,
  nominalValue: null,
  alarmEnabled: false,
  alarmControlOff: false,
  alarmLowerThreshold: null,
  alarmUpperThreshold: null,
  offset: null,
  doubleCheck: null,
  actValue: null,
  sensorPerformanceDelta: null,
};
const ofSlot = (slot: Slot) => Object.entries(EMPTY_SLOT).map(([field, value]) => [`${field}${slot}`, value]);

export const EMPTY_ION_WARDEN: IonWardenPara = {
  ...EMPTY_ANALYSER,
  ...(Object.fromEntries(SLOTS.flatMap(ofSlot)) as OfEachSlot<IonWardenSensorPara>),
  highPrecisionMode: false,
  pumpChannelReferenceA: null,
  pumpChannelReferenceB: null,
  remainingMeasurementTime: 0,
  sensorPerformance: null,
  badSensors: [],
  pelSensorData: [],
};

/** The valve closes by itself four seconds after the last write. */
export const IONW_DRIVING: Driving = { code: 'IONW_STATE', every: 1500, tellsRest: false };

const MEASURING = 1;
/** Bits of the state. */
const IS_REPEATED = 4;
const RANGE_ALARMS = 0xff00;

export const getStatusString = (analyser: IonWardenPara): Status | undefined =>
  statusOf(
    {
      states: [
        [128, 'LEAKAGE'],
        [RANGE_ALARMS, 'RANGE'],
      ],
      errors: {
        2: 'ACTIONNOTALLOWED',
        3: 'NOTENOUGHREFERENCE',
        4: 'INVALIDPUMPS',
        5: 'LASTMEASUREMENTINVALID_SENSORPERFORMANCE',
      },
      actions: {
        [MEASURING]: (analyser.actState ?? 0) & IS_REPEATED ? 'DOUBLECHECK' : 'MEASURING',
        2: 'PREPAREMEASCELL',
        3: 'EMPTYMEASCELL',
      },
    },
    analyser,
  );

export const isMeasuring = (status: Status | undefined): boolean =>
  status !== undefined && ['MEASURING', 'DOUBLECHECK'].includes(status.word);

const CONDITIONS = ['GOOD', 'MEDIUM', 'BAD'] as const;

/** How the analyser judges the sensor in use; nothing where it hasn't. */
export const conditionOf = ({ actState }: IonWardenPara): (typeof CONDITIONS)[number] | undefined =>
  actState === null ? undefined : CONDITIONS[(actState >> 16) & 15];

/** Between these the sensor measures an ion, by its two reference fluids. The nitrate's range is wider than they are. */
const MEASURED: Partial<Record<SensorType, readonly [low: number, high: number]>> = {
  [SensorType.CALCIUM]: [315, 525],
  [SensorType.MAGNESIUM]: [975, 1625],
  [SensorType.POTASSIUM]: [293, 488],
  [SensorType.SODIUM]: [8025, 13375],
  [SensorType.NITRATE]: [0, 50],
};

export const isIon = (type: SensorType): boolean => type in MEASURED;

export const usedSlots = (analyser: IonWardenPara): readonly Slot[] =>
  SLOTS.filter((slot) => analyser[`sensorType${slot}`] !== SensorType.NONE);

export const nameOf = (type: SensorType): string =>
  `SENSORS.SENSORDESCRIPTIONS.${getSensorDescription(type)?.pSensorDescriptionKey}.NAME`;

export const unitOf = (type: SensorType) => ({
  text: getSensorDescription(type)?.pUnit[0] ?? '',
  decimals: getDecPartForView(type, 0),
});

/** The device counts a deviation in 256ths of the middle of the ion's range, up to 255. 0 switches the double-check off. */
export function doubleCheckUnit(type: SensorType) {
  const [low, high] = MEASURED[type] ?? [0, 0];
  const factor = (low + high) / 512;
  return { ...unitOf(type), factor, decimals: factor < 1 ? 1 : 0, whole: true, zeroIsOff: true };
}

/** What the sensor can tell at all. */
export function scaleOf(type: SensorType, device: QuarvDevice) {
  const { measureRangeMin: min = 0, measureRangeMax: max = 0 } = getValidationParas(device).sensor[type] ?? {};
  return { min, max };
}

/** What the gauges of board and page show. */
export const ionValues = (analyser: IonWardenPara, device: QuarvDevice): readonly AnalyserValue[] =>
  usedSlots(analyser).map((slot) => {
    const type = analyser[`sensorType${slot}`];
    const { text: unit, decimals } = unitOf(type);
    return {
      name: nameOf(type),
      value: analyser[`actValue${slot}`],
      unit,
      decimals,
      ...scaleOf(type, device),
      good: goodRange(analyser[`alarmLowerThreshold${slot}`], analyser[`alarmUpperThreshold${slot}`]),
    };
  });
