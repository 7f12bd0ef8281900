/*
 * Turns a compact table of ranges and decimal places, one row per sensor type, into flat objects
 * of minimum, maximum and step for each setting. `limitsOf` fills in what a row leaves out and
 * adds the limits that are the same for all types. The result is built once, when the module
 * loads, and is shared. `parasOf` in validation-paras.ts clones it before merging in what a family
 * and its firmware change, so the values here are the base that those changes start from.
 */
import { SensorType } from '../sensor-type';

type Range = [min: number, max: number];

/** What a sensor's settings may be, in the first unit of its type: °C for temperatures. */
interface Row {
  /** Decimal places of the nominal value and of what is measured like it, and of the hysteresis. */
  places: [value: number, hysteresis: number];
  desired: Range;
  /**
   * Left out where the type has none, as for KH: minimum and maximum are then both 0, though the
   * step still comes from `places`.
   */
  hysteresis?: Range;
  /**
   * The bounds are signed, lower one first: -6 to -0.1 for TEMP admits only negative changes, 1 to
   * 50 for HUMIDITY only positive ones.
   */
  nightChange?: Range;
  alarmDeviation: Range;
  para2?: Range;
  para3?: Range;
  /**
   * Brings its own step because it can be finer than `places` allows: CONDUCTANCE_S has one
   * decimal place but moves here by 0.001.
   */
  para5?: [...Range, step: number];
  /**
   * Encloses `desired` in each row, for VOLTAGE with the very same bounds. Keep it so when
   * changing either.
   */
  measureRange: Range;
  /** The fluids in which a probe is calibrated; with one alone, the other point is taken without a fluid. */
  cal1Value?: [...Range, step: number];
  cal2Value?: [...Range, step: number];
}

/**
 * With the fixed `para2Step` of 1 this admits the nine whole numbers from 0 to 8.
 */
const TEMPERATURE_SOURCE: Range = [0, 8];
const MANUAL_TEMPERATURE: Range = [15, 35];
const DENSITY_OFFSET: [...Range, number] = [-0.005, 0.005, 0.001];

/**
 * A type without a row gets no entry in `SENSOR_LIMITS`, so whoever looks it up must expect
 * undefined.
 */
const ROWS: Partial<Record<SensorType, Row>> = {
  [SensorType.TEMP]: {
    places: [1, 2],
    desired: [1, 36],
    hysteresis: [0.15, 2],
    nightChange: [-6, -0.1],
    alarmDeviation: [0.5, 5],
    para2: [5, 30],
    para3: [0, 5],
    para5: [0.2, 10, 0.1],
    measureRange: [0, 40],
  },
  [SensorType.PH]: {
    places: [2, 2],
    desired: [4.5, 9.5],
    hysteresis: [0.05, 1],
    nightChange: [-1, 1],
    alarmDeviation: [0.5, 3],
    measureRange: [3, 10.5],
    cal1Value: [3.5, 7.5, 0.01],
    cal2Value: [5.5, 10, 0.01],
  },
  [SensorType.REDOX]: {
    places: [0, 0],
    desired: [0, 900],
    hysteresis: [10, 100],
    alarmDeviation: [40, 400],
    measureRange: [-1000, 1000],
    cal2Value: [200, 500, 1],
  },
  [SensorType.CONDUCTANCE_F]: {
    places: [0, 0],
    desired: [10, 1900],
    hysteresis: [8, 200],
    alarmDeviation: [50, 500],
    para2: TEMPERATURE_SOURCE,
    para3: MANUAL_TEMPERATURE,
    measureRange: [0, 2000],
    cal2Value: [1000, 2000, 0.1],
  },
  [SensorType.CONDUCTANCE_S]: {
    places: [1, 1],
    desired: [0.5, 99],
    hysteresis: [0.3, 10],
    alarmDeviation: [2.5, 25],
    para2: TEMPERATURE_SOURCE,
    para3: MANUAL_TEMPERATURE,
    para5: DENSITY_OFFSET,
    measureRange: [0, 100],
    cal2Value: [40, 80, 0.1],
  },
  [SensorType.HUMIDITY]: {
    places: [1, 1],
    desired: [2, 98],
    hysteresis: [0.2, 15],
    nightChange: [1, 50],
    alarmDeviation: [1, 20],
    measureRange: [0, 100],
  },
  [SensorType.AIRTEMP]: {
    places: [1, 1],
    desired: [-20, 50],
    hysteresis: [0.2, 3],
    nightChange: [-30, -0.5],
    alarmDeviation: [1, 15],
    para5: [0.5, 15, 0.1],
    measureRange: [-30, 60],
  },
  [SensorType.OXYGEN]: {
    places: [1, 1],
    desired: [0, 130],
    hysteresis: [2, 10],
    alarmDeviation: [2, 20],
    para2: TEMPERATURE_SOURCE,
    para3: [0, 40],
    para5: [0, 50, 0.1],
    measureRange: [0, 150],
  },
  [SensorType.VOLTAGE]: {
    places: [2, 2],
    desired: [0, 10],
    hysteresis: [0.05, 3],
    nightChange: [-3, 3],
    alarmDeviation: [0.1, 6],
    measureRange: [0, 10],
  },
  [SensorType.CONDUCTANCE_B]: {
    places: [2, 2],
    desired: [0.5, 19],
    hysteresis: [0.1, 3],
    alarmDeviation: [0.1, 5],
    para2: TEMPERATURE_SOURCE,
    para3: MANUAL_TEMPERATURE,
    para5: DENSITY_OFFSET,
    measureRange: [0, 20],
    cal2Value: [8, 15, 0.1],
  },
  [SensorType.KH]: { places: [1, 0], desired: [2, 14], alarmDeviation: [0.5, 5], measureRange: [0, 16] },
  [SensorType.CALCIUM]: { places: [0, 0], desired: [300, 550], alarmDeviation: [10, 80], measureRange: [200, 660] },
  [SensorType.MAGNESIUM]: {
    places: [0, 0],
    desired: [900, 1750],
    alarmDeviation: [35, 250],
    measureRange: [600, 2100],
  },
  [SensorType.POTASSIUM]: { places: [0, 0], desired: [270, 520], alarmDeviation: [10, 80], measureRange: [180, 620] },
  [SensorType.SODIUM]: {
    places: [0, 0],
    desired: [7500, 14200],
    alarmDeviation: [270, 2000],
    measureRange: [5000, 17000],
  },
  [SensorType.NITRATE]: { places: [0, 1], desired: [1, 7], alarmDeviation: [1, 5], measureRange: [0, 100] },
};

/**
 * Minimum and maximum for a setting that a row leaves out. The fields still exist as numbers, so
 * readers of the limits meet 0 to 0 and not undefined.
 */
const NONE: Range = [0, 0];

function limitsOf(row: Row) {
  // Two places give 10 ** -2 = 0.01, none gives 1. Desired value, night change and alarm deviation
  // share this step; the hysteresis has its own, so NITRATE with places 0 and 1 moves by 1 and by
  // 0.1.
  const step = 10 ** -row.places[0];
  const { desired, hysteresis = NONE, nightChange = NONE, alarmDeviation, para2 = NONE, para3 = NONE } = row;
  // These defaults carry a step as well, which stays above zero even where the range is empty.
  // REDOX has only `cal2Value`, so its first calibration point becomes 0 to 0 with step 1.
  const { para5 = [...NONE, 0.1], cal1Value = [...NONE, 1], cal2Value = [...NONE, 1] } = row;
  return {
    desiredMin: desired[0],
    desiredMax: desired[1],
    desiredStep: step,
    hysteresisMin: hysteresis[0],
    hysteresisMax: hysteresis[1],
    hysteresisStep: 10 ** -row.places[1],
    nightChangeValueMin: nightChange[0],
    nightChangeValueMax: nightChange[1],
    nightChangeValueStep: step,
    alarmDeviationMin: alarmDeviation[0],
    alarmDeviationMax: alarmDeviation[1],
    alarmDeviationStep: step,
    para2Min: para2[0],
    para2Max: para2[1],
    para2Step: 1,
    para3Min: para3[0],
    para3Max: para3[1],
    para3Step: 0.1,
    para5Min: para5[0],
    para5Max: para5[1],
    para5Step: para5[2],
    cal1ValueMin: cal1Value[0],
    cal1ValueMax: cal1Value[1],
    cal1ValueStep: cal1Value[2],
    cal2ValueMin: cal2Value[0],
    cal2ValueMax: cal2Value[1],
    cal2ValueStep: cal2Value[2],
    measureRangeMin: row.measureRange[0],
    measureRangeMax: row.measureRange[1],
    descriptionMinLength: 0,
    descriptionMaxLength: 32,
    /** Minutes. */
    samplePeriodMin: 1,
    samplePeriodMax: 1440,
    /** Hours. */
    ohmMin: 0,
    ohmMax: 99999,
    /** °C that a reading may be corrected by. */
    offsetMin: -5,
    offsetMax: 5,
    adcMin: 0,
    adcMax: 4095,
    pulseMin: '00:00:00',
    pulseMax: '23:59:59',
    pulseFormat: 'HH:mm:ss',
    pauseFormat: 'HH:mm:ss',
  };
}

/**
 * Derived from the returned object, so a field added there also reaches `SensorValidationParas`.
 */
export type SensorLimits = ReturnType<typeof limitsOf>;

/** The limits of each sensor type's settings. */
export const SENSOR_LIMITS: Record<number, SensorLimits | undefined> = Object.fromEntries(
  Object.entries(ROWS).map(([type, row]) => [type, limitsOf(row)]),
);
