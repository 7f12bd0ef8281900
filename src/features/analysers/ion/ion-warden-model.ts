import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { getDecPartForView, GetSensorDescription } from '@core/model/sensor-descriptions';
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
  m_SensorType: SensorType;
  m_SensorActive: boolean;
  m_NominalValue: number | null;
  m_AlarmEnabled: boolean;
  /** Nothing is regulated by a value that is in alarm. */
  m_AlarmControlOff: boolean;
  m_AlarmLowerThreshold: number | null;
  m_AlarmUpperThreshold: number | null;
  /** Added to each result. */
  m_Offset: number | null;
  /** A result that differs by more from the last one is measured again. As the device counts it: see `doubleCheckUnit`. */
  m_DoubleCheck: number | null;
  m_ActValue: number | null;
  /** mV by which the sensor's voltage has changed between both reference fluids. */
  m_SensorPerformanceDelta: number | null;
}

/** Each field once for each slot: `m_NominalValue2` is that of the third one. */
type OfEachSlot<T> = { [Field in keyof T & string as `${Field}${Slot}`]: T[Field] };

/** The analyser of up to five ions. */
export interface IonWardenPara extends AnalyserPara, OfEachSlot<IonWardenSensorPara> {
  m_HighPrecisionMode: boolean;
  /** The dosing pumps of both reference fluids, counted from 0. */
  m_PumpChannelReferenceA: number | null;
  m_PumpChannelReferenceB: number | null;
  /** Minutes until the measurement ends. */
  m_RemainingMeasurementTime: number;
  /** Percent. */
  m_SensorPerformance: number | null;
  /** The slots in which the sensor measures badly. */
  badSensors: readonly number[];
  /** The sensor in use, and those before it. */
  m_IONWPELSensorData: readonly IonWardenPELSensorData[];
}

const EMPTY_SLOT: IonWardenSensorPara = {
  m_SensorType: SensorType.NONE,
  m_SensorActive: true,
  m_NominalValue: null,
  m_AlarmEnabled: false,
  m_AlarmControlOff: false,
  m_AlarmLowerThreshold: null,
  m_AlarmUpperThreshold: null,
  m_Offset: null,
  m_DoubleCheck: null,
  m_ActValue: null,
  m_SensorPerformanceDelta: null,
};
const ofSlot = (slot: Slot) => Object.entries(EMPTY_SLOT).map(([field, value]) => [`${field}${slot}`, value]);

export const EMPTY_ION_WARDEN: IonWardenPara = {
  ...EMPTY_ANALYSER,
  ...(Object.fromEntries(SLOTS.flatMap(ofSlot)) as OfEachSlot<IonWardenSensorPara>),
  m_HighPrecisionMode: false,
  m_PumpChannelReferenceA: null,
  m_PumpChannelReferenceB: null,
  m_RemainingMeasurementTime: 0,
  m_SensorPerformance: null,
  badSensors: [],
  m_IONWPELSensorData: [],
};

/** The valve closes by itself four seconds after the last write. */
export const IONW_DRIVING: Driving = { code: 'IONW_STATE', every: 1500, tellsRest: false };

const MEASURING = 1;
/** Bits of the state. */
const IS_REPEATED = 4;
const RANGE_ALARMS = 0xff00;

export const GetStatusString = (analyser: IonWardenPara): Status | undefined =>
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
        [MEASURING]: (analyser.m_ActState ?? 0) & IS_REPEATED ? 'DOUBLECHECK' : 'MEASURING',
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
export const conditionOf = ({ m_ActState }: IonWardenPara): (typeof CONDITIONS)[number] | undefined =>
  m_ActState === null ? undefined : CONDITIONS[(m_ActState >> 16) & 15];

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
  SLOTS.filter((slot) => analyser[`m_SensorType${slot}`] !== SensorType.NONE);

export const nameOf = (type: SensorType): string =>
  `SENSORS.SENSORDESCRIPTIONS.${GetSensorDescription(type)?.pSensorDescriptionKey}.NAME`;

export const unitOf = (type: SensorType) => ({
  text: GetSensorDescription(type)?.pUnit[0] ?? '',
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
    const type = analyser[`m_SensorType${slot}`];
    const { text: unit, decimals } = unitOf(type);
    return {
      name: nameOf(type),
      value: analyser[`m_ActValue${slot}`],
      unit,
      decimals,
      ...scaleOf(type, device),
      good: goodRange(analyser[`m_AlarmLowerThreshold${slot}`], analyser[`m_AlarmUpperThreshold${slot}`]),
    };
  });
