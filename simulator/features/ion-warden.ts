/*
 * Simulates an analyser that measures the ions in tank water. The feature writes starting values
 * into the device's codes, then gives an Analyser callbacks that tell how long an action lasts,
 * why it is refused, what its end does and which alarm and state bits follow. Settings and results
 * are read from the codes at each use, so a test that writes one changes the next answer. The
 * count of measurements and the repeat flag live in the closure. A helper keeps the list of
 * activated sensors, whose first entry decides whether an action is allowed.
 */
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { SensorType } from '@core/model/sensor-type';
import { Analyser } from '../analyser';
import type { DeviceState, Feature, Parameter } from '../device-types';

const START: Partial<Record<Parameter, number>> = {
  IONW_PROPS: 7,
  IONW_PUMPCHANNEL_PROBE: 8,
  IONW_PUMPCHANNEL_REFERENCEA: 9,
  IONW_PUMPCHANNEL_REFERENCEB: 10,
  IONW_MEASUREMENTSPERDAY: 2,
  IONW_SYNCTIME: 600,
  IONW_PROBETUBEVOLUME: 20,
  IONW_SENSORPERFORMANCE: 62,
};

/** The codes of a slot that holds a sensor, and what they begin with. */
const SENSOR = [
  'IONW_SENSOR1_SENSORTYPE',
  'IONW_SENSOR1_NOMINALVALUE',
  'IONW_SENSOR1_ALARMTHRESHOLDMIN',
  'IONW_SENSOR1_ALARMTHRESHOLDMAX',
  'IONW_SENSOR1_ALARMMODE_DOUBLECHECKPERCENT',
  'IONW_SENSOR1_OFFSET',
  'IONW_SENSOR1_LASTMEASUREMENTVALUE',
  'IONW_DELTA1',
] as const;
/**
 * A row follows the order of the codes above, and its place in the table is its slot. In the fifth
 * column bit 0 switches the alarm on and the high byte holds the double-check: 2561 is 10 * 256 +
 * 1. The seventh column also supplies the water's content below, so the columns can't be moved
 * alone.
 */
const SENSORS = [
  [SensorType.CALCIUM, 420, 380, 460, 2561, 0, 418, 2810],
  [SensorType.MAGNESIUM, 1300, 1200, 1500, 2561, -10, 1310, 2795],
  [SensorType.POTASSIUM, 390, 350, 430, 2561, 0, 395, 2780],
  [SensorType.SODIUM, 10700, 9800, 11500, 513, 0, 10650, 2801],
  [SensorType.NITRATE, 4, 0, 20, 769, 0, 6, 2764],
] as const;
/** What the water holds, whatever was measured last. */
const WATER = SENSORS.map((sensor) => sensor[6]);
/** What a deviation of one step of the double-check means, in mg/L. */
const STEP: Partial<Record<SensorType, number>> = {
  [SensorType.CALCIUM]: 420 / 256,
  [SensorType.MAGNESIUM]: 1300 / 256,
  [SensorType.POTASSIUM]: 390.5 / 256,
  [SensorType.SODIUM]: 10700 / 256,
  [SensorType.NITRATE]: 25 / 256,
};

/** Serial number, check byte and date of the sensors that were activated. */
const PEL_SENSORS = [
  [2211004017, 219, 8900],
  [1, 207, 8000],
  [1905002011, 125, 7800],
  [0, 0, 0],
] as const;
type PelSensor = readonly [serialNumber: number, check: number, date: number];

const MEASURE = 1;
/** Minutes that a measurement takes, and the milliseconds in which they pass here. */
const [MINUTES, MEASURING_TIME] = [12, 30_000];
const IS_REPEATED = 4;
const [NOT_ALLOWED, INVALID_PUMPS] = [2, 4];

/**
 * The analyser of the ions in the water. A test makes it fresh, empties a slot or wears the sensor out by writing to their codes.
 */
export const ionWarden: Feature = (device) => {
  if (device.code('IONW_PROPS') < 0) return;
  const value = (parameter: Parameter, index = 0) => Number(device.get(codeOf(device, parameter, index)));
  for (const [parameter, start] of Object.entries(START)) device.set(device.code(parameter as Parameter), start);
  SENSORS.forEach((sensor, slot) => sensor.forEach((start, i) => device.set(codeOf(device, SENSOR[i]!, slot), start)));
  device.set(device.code('IONW_LASTMEASUREMENTTIME'), Math.floor(Date.now() / 1000) - 7200);
  const activations = pelSensors(device);

  let measurements = 0;
  let isRepeated = false;
  // A sensor type of 0 marks an empty slot, which is neither measured nor checked for alarms.
  const used = () => SENSORS.flatMap((_, slot) => (value('IONW_SENSOR1_SENSORTYPE', slot) ? [slot] : []));
  const alarmWord = (slot: number) => value('IONW_SENSOR1_ALARMMODE_DOUBLECHECKPERCENT', slot);

  /** True when a result is so far from the last one that the analyser measures again. */
  const measure = (): boolean => {
    measurements++;
    // Uses map and not some, since every used slot has to store its new result even after one has
    // proved doubtful.
    const isDoubtful = used().map((slot) => {
      const last = value('IONW_SENSOR1_LASTMEASUREMENTVALUE', slot);
      // The sine makes results repeatable and keeps them within half a percent of the water, apart
      // from rounding.
      const result = Math.round(WATER[slot]! * (1 + 0.005 * Math.sin(measurements + slot)));
      device.set(codeOf(device, 'IONW_SENSOR1_LASTMEASUREMENTVALUE', slot), result);
      // For calcium, 10 steps of 420 / 256 allow about 16.4 mg/L. If a test writes 380 as the last
      // value, the first measurement gives 420, and the difference of 40 is doubtful. A last value
      // or a double-check of 0 skips the comparison.
      const doubleCheck = (alarmWord(slot) >> 8) * (STEP[value('IONW_SENSOR1_SENSORTYPE', slot) as SensorType] ?? 0);
      return last > 0 && doubleCheck > 0 && Math.abs(result - last) > doubleCheck;
    });
    device.set(device.code('IONW_LASTMEASUREMENTTIME'), Math.floor(Date.now() / 1000));
    // A repeat is never followed by another: the flag falls after the second run, whatever that
    // run finds.
    isRepeated = !isRepeated && isDoubtful.includes(true);
    return isRepeated;
  };

  const isOut = (slot: number) => {
    const result = value('IONW_SENSOR1_LASTMEASUREMENTVALUE', slot);
    return (
      (alarmWord(slot) & 1) > 0 &&
      (result < value('IONW_SENSOR1_ALARMTHRESHOLDMIN', slot) || result > value('IONW_SENSOR1_ALARMTHRESHOLDMAX', slot))
    );
  };
  /** Good, medium or bad. */
  const condition = () => {
    // Only the low byte is the percentage. 41 and more is good, 21 to 40 medium, the rest bad; the
    // initial 62 gives 0.
    const percent = value('IONW_SENSORPERFORMANCE') & 255;
    return percent > 40 ? 0 : percent > 20 ? 1 : 2;
  };
  const hasPumps = () => {
    // The three channels must differ and exist. They begin as 8, 9 and 10, so the device needs at
    // least 11 dosing pumps to pass.
    const pumps = ['PROBE', 'REFERENCEA', 'REFERENCEB'].map((pump) => value(`IONW_PUMPCHANNEL_${pump}` as Parameter));
    return new Set(pumps).size === 3 && pumps.every((pump) => pump < device.count('DOSINGPUMP1_PROPS'));
  };

  const analyser = new Analyser(device, {
    prefix: 'IONW',
    command: DEFS.SF_IONWSTARTACTION,
    alarms: { range: 5, leakage: 4 },
    outputTime: 4000,
    duration: (action) => (action === MEASURE ? MEASURING_TIME : 5000),
    refusal() {
      // Clearing the flag here lets the next measurement have its one repeat again. The sensor is
      // checked before the pumps, so its code is returned when both are wrong.
      isRepeated = false;
      if (!activations.isAnyInUse()) return NOT_ALLOWED;
      return hasPumps() ? 0 : INVALID_PUMPS;
    },
    done: (action) => action === MEASURE && measure(),
    // Slot 0 takes bit 8 and the next slots the bits above it; magnesium in slot 1 sets 512.
    rangeAlarms: () => used().reduce((word, slot) => (isOut(slot) ? word | (256 << slot) : word), 0),
    moreState: () => (isRepeated ? IS_REPEATED : 0) | (condition() << 16),
    action(action, remaining) {
      // Scales the remaining milliseconds to the pretended 12 minutes, rounded up. With 15,000
      // left this gives 6, so the word holds action 1, the total 12 from bit 16 and 6 from bit 24.
      // At 0 both minute fields vanish.
      const minutes = action === MEASURE ? Math.ceil((remaining / MEASURING_TIME) * MINUTES) : 0;
      return action | (minutes ? (MINUTES << 16) | (minutes << 24) : 0);
    },
  });
  device.report('ionWarden', () => ({ ...analyser.report(), activations: activations.count }));
};

/** Offsets and deltas lie one after the other; the families know no layout of the latter. */
const codeOf = (device: DeviceState, parameter: Parameter, index: number): number =>
  parameter === 'IONW_DELTA1' ? device.code(parameter) + index : device.code(parameter, index);

/** The sensors that were activated, and those that are from now on. */
function pelSensors(device: DeviceState) {
  // Families without a code for the whole serial number keep it as two 16-bit words.
  const isDoser = device.code('IONW_PELSENSOR1_SERIALNUMBER') < 0;
  const get = (parameter: Parameter, set: number) => Number(device.get(device.code(parameter, set))) >>> 0;
  const write = ([serialNumber, check, date]: PelSensor, set: number) => {
    const put = (parameter: Parameter, value: number) => device.set(device.code(parameter, set), value);
    if (isDoser) {
      // Division and remainder are used because serial numbers can exceed 31 bits, where a signed
      // shift would turn negative: 2211004017 becomes 33737 and 15985.
      put('IONW_PELSENSOR1_SERIALNUMBERHIWORD', Math.floor(serialNumber / 65536));
      put('IONW_PELSENSOR1_SERIALNUMBERLOWORD', serialNumber % 65536);
    } else put('IONW_PELSENSOR1_SERIALNUMBER', serialNumber);
    put('IONW_PELSENSOR1_RESERVED', check);
    put('IONW_PELSENSOR1_INSTALLATIONDATE', date);
  };
  const read = (set: number): PelSensor => [
    isDoser
      ? get('IONW_PELSENSOR1_SERIALNUMBERHIWORD', set) * 65536 + get('IONW_PELSENSOR1_SERIALNUMBERLOWORD', set)
      : get('IONW_PELSENSOR1_SERIALNUMBER', set),
    get('IONW_PELSENSOR1_RESERVED', set),
    get('IONW_PELSENSOR1_INSTALLATIONDATE', set),
  ];
  PEL_SENSORS.forEach(write);
  // Looks at set 0 alone, because an activation puts the newest sensor there.
  const result = { count: 0, isAnyInUse: () => read(0)[0] > 0 };
  device.define(
    device.code('IONW_ACTIVATEPELSENSOR'),
    () => 0,
    (written) => {
      result.count++;
      const [serialNumber, date] = [Number(written) >>> 0, Number(device.get(device.code('DATE')))];
      // Agrees with the table above: for 2211004017 and date 8900 the remainder is 36, and 255 -
      // 36 is 219.
      const check = 255 - ((serialNumber + date - 17) % 256);
      // All sets are read before the first is written, or the shift would copy the new sensor
      // onward. The last set drops out.
      const before = PEL_SENSORS.map((_, set) => read(set));
      [[serialNumber, check, date] as const, ...before.slice(0, -1)].forEach(write);
    },
  );
  return result;
}
