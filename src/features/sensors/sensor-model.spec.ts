import { getSensorColor } from '@core/model/sensor-color';
import { SensorType } from '@core/model/sensor-type';
import { expect, it } from 'vitest';
import { EMPTY_SENSOR, type SensorParas } from './sensor-model';
import { isDoubtful, scaleOf, verdictOf } from './sensor-scale';
import { switchPoints } from './switch-points';

const sensor = (sensorType: SensorType, settings: Partial<SensorParas>): SensorParas => ({
  ...EMPTY_SENSOR,
  sensorType,
  ...settings,
});

it.each([
  [SensorType.TEMP, '#93c2ef #b9e8ff #6d9cc9 #4776a3 #21507d #002a57 #002a57'],
  [SensorType.REDOX, '#000000 #262626 #4c4c4c #727272'],
  [SensorType.OXYGEN, '#bdbdbd #979797'],
])('gives sensors of type %s colours that differ', (type, colors) => {
  expect(colors.split(' ').map((_, before) => getSensorColor(type, before))).toEqual(colors.split(' '));
});

const [good, alarm] = ['#AEE159', '#E15959'];

it.each<[string, SensorParas, object]>([
  [
    'around the nominal value',
    sensor(SensorType.TEMP, { nominalValue: 25, alarmDeviation: 1, actValue: [25.3, 77.5, null] }),
    { min: 0, max: 40, value: 25.3, thresholds: { 0: alarm, 24: good, 26.001: alarm } },
  ],
  [
    'in °F',
    sensor(SensorType.TEMP, {
      nominalValue: 25,
      alarmDeviation: 1,
      DisplayMode_Unit: 1,
      actValue: [25.3, 77.5, null],
    }),
    { min: 32, max: 104, value: 77.5, thresholds: { 32: alarm, 75.2: good, 78.801: alarm } },
  ],
  [
    'from the lower end of the scale',
    sensor(SensorType.TEMP, { nominalValue: 2, alarmDeviation: 5 }),
    { min: 0, value: null, thresholds: { 0: good, 7.001: alarm } },
  ],
  [
    'without what binary fractions leave behind',
    sensor(SensorType.PH, { nominalValue: 8.3, alarmDeviation: 0.5 }),
    { thresholds: { 3: alarm, 7.8: good, 8.801: alarm } },
  ],
  [
    'in the first unit for a salinity',
    sensor(SensorType.CONDUCTANCE_S, {
      nominalValue: 53,
      alarmDeviation: 10,
      DisplayMode_Unit: 1,
      actValue: [0, 34.8, 1.02],
    }),
    { value: 0, thresholds: { 0: alarm, 43: good, 63.001: alarm } },
  ],
])('marks the good range of a gauge %s', (_, shown, expected) => {
  expect(scaleOf(shown, undefined)).toMatchObject(expected);
});

it.each([
  ['without the alarm', 15, { alarmEnabled: false, isInAlarm: false }, 'low', false],
  ['when the device says nothing', 28, { isInAlarm: null }, 'high', false],
  ['in a night that may be colder', 23.5, { isInAlarm: false }, 'good', true],
  ['after the nominal value was changed elsewhere', 25.2, { isInAlarm: true }, 'high', true],
  ['in an alarm that the settings explain', 22, { isInAlarm: true }, 'low', false],
  ['of a broken probe', 24.9, { alarmEnabled: false, hasError: true }, 'faulty', false],
  ['without a reading', null, { isInAlarm: true }, undefined, false],
])('judges a reading %s', (_, reading, state, verdict, doubtful) => {
  const shown = sensor(SensorType.TEMP, {
    nominalValue: 25,
    alarmDeviation: 1,
    alarmEnabled: true,
    actValue: [reading, null, null],
    ...state,
  });
  expect([verdictOf(shown), isDoubtful(shown)]).toEqual([verdict, doubtful]);
});

const temperature = { nominalValue: 25, hysteresis: 0.6, coolingDiff: 1, alarmDeviation: 2, alarmEnabled: true };

it.each<[string, SensorParas, number[][]]>([
  [
    'heating, cooling and the alarm',
    sensor(SensorType.TEMP, temperature),
    [
      [24.7, 25.1],
      [24.9, 25.3],
      [26.3, 26.6],
      [22.7, 28.9],
    ],
  ],
  [
    'a colder night',
    sensor(SensorType.TEMP, { ...temperature, nightChangeEnabled: true, nightChangeChangeOf: -1 }),
    [
      [24.7, 25.1],
      [24.9, 25.3],
      [26.3, 26.6],
      [21.7, 28.9],
    ],
  ],
  [
    'air, which is neither heated nor cooled',
    sensor(SensorType.AIRTEMP, { nominalValue: 28, hysteresis: 1 }),
    [
      [27.5, 28],
      [28, 28.5],
    ],
  ],
  [
    'what follows a channel',
    sensor(SensorType.PH, {
      nominalValue: 8.2,
      UseDynamicNominalValue: true,
      dynamicNominalValue: 7.5,
      hysteresis: 0.2,
    }),
    [
      [7.4, 7.5],
      [7.5, 7.6],
    ],
  ],
])('works out the switch points of %s', (_, shown, expected) => {
  const points = switchPoints(shown).map(({ lower, upper }) => [lower, upper]);
  expect(points).toEqual(expected.map((pair) => pair.map((value) => expect.closeTo(value))));
});
