import { SensorType } from '@core/model/sensor-type';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { firstSubFunction, switchFunctions } from './switch-functions';

const sensor = (resourceIndex: number, sensorType: SensorType) => ({
  resourceIndex,
  sensorType,
  name: `${sensorType}`,
});
const SENSORS = [sensor(0, SensorType.TEMP), sensor(1, SensorType.AIRTEMP), sensor(4, SensorType.PH)];

it.each([
  // Of the functions from firmware to firmware: current pump, flow sensor alarm, what the analysers control.
  { model: 'MedrixMini', firmwareVersion: 117, offered: [], analysed: undefined },
  { model: 'MedrixMini', firmwareVersion: 118, offered: [7], analysed: undefined },
  { model: 'Medrix3', firmwareVersion: 650, offered: [17, 19, 7, 9, 12, 27, 26], analysed: 1 },
  { model: 'Medrix4', firmwareVersion: 719, offered: [17, 19, 7, 9, 12], analysed: undefined },
  { model: 'Medrix4', firmwareVersion: 724, offered: [17, 19, 7, 9, 12, 27, 26], analysed: 1 },
  { model: 'Medrix4', firmwareVersion: 740, offered: [17, 19, 7, 9, 12, 20, 27, 26], analysed: 6 },
] as const)('offers what a $model with firmware $firmwareVersion can do', async ({ model, ...expected }) => {
  const { device } = await connect(model, { firmwareVersion: expected.firmwareVersion });
  const functions = switchFunctions(device, SENSORS);
  const everywhere = [0, 1, 6, 8, 15, 16, 10, 13, 14, 18, 28, 29, 30, 31, 25, 24, 32, 33, 36];
  const values = functions.map(({ value }) => value);
  expect(values.filter((value) => !everywhere.includes(value))).toEqual(expected.offered);
  expect(values.filter((value) => everywhere.includes(value))).toEqual(everywhere);
  expect(functions.find(({ value }) => value === 26)?.switchSubFunctions.length).toBe(expected.analysed);
});

it('starts with the first choice of a new function, but keeps what a sensor is used for', async () => {
  const { device } = await connect('Medrix4', {});
  const functions = switchFunctions(device, SENSORS);
  const change = (from: [value: number, subFunction: number], to: number) =>
    firstSubFunction(
      functions.find(({ value }) => value === to),
      { value: from[0], subFunction: from[1] },
    );
  const [timer, always, temperature, air, ph] = [1, 29, 32, 33, 36];
  const [decrease, increase, bottomHeater] = [2, 3, 4];
  expect(change([timer, 7], timer)).toBe(0);
  expect(change([timer, 3], temperature)).toBe(decrease);
  expect(change([air, increase], temperature)).toBe(increase);
  expect(change([temperature, bottomHeater], air)).toBe(decrease);
  expect(change([temperature, increase], ph)).toBe(increase);
  expect(change([temperature, increase], always)).toBe(0);
});
