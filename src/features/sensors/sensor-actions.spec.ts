import { NotReadError } from '@core/link/errors';
import { MEDRIX3_CODES as MEDRIX3 } from '@core/model/codes/medrix3-codes';
import { MEDRIX4_CODES as MEDRIX4 } from '@core/model/codes/medrix4-codes';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { SensorType } from '@core/model/sensor-type';
import { sensors } from '@simulator/features/sensors';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { adjustTemp, changeMeasRange, correctionOf, fixDigTempIssue, measuringRanges } from './sensor-actions';
import { EMPTY_SENSOR, type SensorParas } from './sensor-model';

const LIMITS = { min: -5, max: 5 };
const temperature: SensorParas = {
  ...EMPTY_SENSOR,
  sensorType: SensorType.TEMP,
  calibrationDataADC1: 677,
  calibrationDataADC2: 319,
  calibrationDataValue1: 20,
  calibrationDataValue2: 30,
};

it('moves the calibration line of a Medrix3, and tells what the device then holds', async () => {
  const { device, simulated, outcome } = await connect('Medrix3');
  expect(await outcome(adjustTemp(device, temperature, 0.5, LIMITS))).toBe(true);
  expect(simulated.writes).toEqual([
    { code: MEDRIX3.CODE_MEDRIX3_SENSORPARA1_CAL1ADC, value: 694 },
    { code: MEDRIX3.CODE_MEDRIX3_SENSORPARA1_CAL2ADC, value: 336 },
  ]);

  // A line through one point can't be moved.
  expect(await outcome(adjustTemp(device, { ...temperature, calibrationDataValue2: 20 }, 0.5, LIMITS))).toBeUndefined();
  expect(simulated.writes).toHaveLength(2);
});

it('adds to the correction that a sensor of a Medrix4 has already', async () => {
  const { device, simulated, outcome } = await connect('Medrix4', { features: [sensors] });
  const PARA4 = MEDRIX4.CODE_MEDRIX4_SENSORPARA1_PARA4;
  const corrections: unknown[] = [];
  for (const rise of [0.5, 0.3, -1, 9]) {
    expect(await outcome(adjustTemp(device, temperature, rise, LIMITS))).toBe(true);
    corrections.push(simulated.get(PARA4));
  }
  expect(corrections).toEqual([5, 8, -2, 50]);
  expect(await outcome(correctionOf(device, temperature))).toBe(5);

  simulated.writes.length = 0;
  simulated.faults.refuse.add(PARA4);
  expect(await outcome(adjustTemp(device, temperature, 0.5, LIMITS))).toBeInstanceOf(NotReadError);
  expect(simulated.writes).toEqual([]);
});

it('also repairs the second calibration that the built-in sensor of a Medrix3 has', async () => {
  const { device, simulated, outcome } = await connect('Medrix3');
  await outcome(fixDigTempIssue(device, 1));
  expect(simulated.writes.map(({ value }) => value)).toEqual([320, 480, 320, 480, 200, 300]);
  simulated.writes.length = 0;
  await outcome(fixDigTempIssue(device, 0));
  expect(simulated.writes.map(({ value }) => value)).toEqual([320, 480, 200, 300]);
});

const { PH, REDOX, TEMP, CONDUCTANCE_F, CONDUCTANCE_S } = SensorType;
const EXTENDED = PRODUCT_IDS.PRODUCTID_MEDRIX_3_V3_EX;

it.each([
  ['Medrix4', undefined, 3, PH, [PH, REDOX]],
  ['Medrix4', undefined, 4, PH, []],
  ['Medrix4', undefined, 0, CONDUCTANCE_F, [CONDUCTANCE_S, CONDUCTANCE_F]],
  ['Medrix4', undefined, 0, TEMP, []],
  ['Medrix3', undefined, 2, PH, []],
  ['Medrix3', EXTENDED, 2, PH, [PH, REDOX]],
  ['Medrix3', EXTENDED, 1, PH, []],
] as const)(
  'a %s (%s) can change what input %s measures: %s',
  async (model, productId, resourceIndex, sensorType, types) => {
    const { device } = await connect(model, productId && { productId });
    expect(measuringRanges(device, { ...EMPTY_SENSOR, resourceIndex, sensorType })).toEqual(types);
  },
);

it('writes what an input measures from now on', async () => {
  const { device, simulated, outcome } = await connect('Medrix4');
  expect(await outcome(changeMeasRange(device, 1, REDOX))).toBe(true);
  expect(simulated.writes).toEqual([{ code: 40, value: REDOX }]);
});
