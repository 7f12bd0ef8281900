/*
 * Tests reading, following and saving flow sensors against a simulated controller, and the
 * calibration formula on its own. Most cases work on the second sensor, change codes in the
 * simulator behind the app's back, and then look at what the provider returns or what was written.
 * Time passes through `wait()`, so the order of setting a code, waiting and expecting matters.
 */
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { flowSensors } from '@simulator/features/flow-sensors';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { flowSensorsOf } from './flow-sensor.provider';
import { amountPerPulse } from './modals/flow-sensor-calc-calibration-modal';

const features = [flowSensors];
const SECOND = { resourceIndex: 1 };
/**
 * The codes of the next sensor lie 1000 further on, which fits `resourceIndex` 1 in `SECOND`.
 */
const PROPS = CODES.CODE_MEDRIX4_FLOWSENSOR1_PROPS + 1000;
const FLOW = CODES.CODE_MEDRIX4_FLOW1_ACTVOLUME + 1000;

it('reads a flow sensor, and follows its flow until it falls silent', async () => {
  const { device, simulated, wait, outcome } = await connect('Medrix4', { features });
  const sensors = flowSensorsOf(device);
  expect(await outcome(sensors.installed())).toHaveLength(4);
  // 0x8021 has bits 0, 5 and 15 set: maintenance 0, feed pause 1 (as its bits begin at 4) and
  // gallons.
  simulated.set(PROPS, 0x8021);
  let sensor = await outcome(sensors.read(SECOND, 'all'));
  expect(sensor).toMatchObject({
    actValue: 2900,
    nominalValue: 3000,
    alarmThreshold: 2000,
    unitIsGPH: true,
    offAtMaintenance: [0],
    offAtFeedpause: [1],
    amountPerPulse: 6.22,
    sourceLevelInput: 13,
    sourceLevelInputMaskForFlowSensors: [12, 13, 14, 15],
  });

  // A change holds only some fields, so it is laid over the sensor as it was last known.
  sensors.follow(() => [sensor], 'all').subscribe((change) => (sensor = { ...sensor, ...change }));
  simulated.set(FLOW, 1500);
  await wait(1100);
  expect(sensor.actValue).toBe(1500);
  simulated.faults.mute.add(FLOW);
  await wait(25_000);
  // A silent sensor must show no value instead of its last one, 1500.
  expect(sensor.actValue).toBeNull();
});

it('saves no more than was changed, whatever another phone has changed meanwhile', async () => {
  const { device, simulated, outcome } = await connect('Medrix4', { features });
  const sensors = flowSensorsOf(device);
  const sensor = await outcome(sensors.read(SECOND, 'all'));
  // Set after the sensor was read, so the app's copy of these bits is out of date when it saves.
  simulated.set(PROPS, 0x8011);
  await outcome(sensors.write(sensor, { unitIsGPH: false, amountPerPulse: 12.4, description: 'Return' }));
  // 12.4 goes out with two decimals as 1240. Of 0x8011 only bit 15 is cleared, which leaves 0x11:
  // the other phone's feed pause bit survives.
  expect(simulated.writes.map(({ value }) => value)).toEqual([1240, 0x11, 'Return']);
});

it.each([
  ['Medrix4', 713, false],
  ['Medrix4', 714, true],
  ['Medrix3', 635, false],
  ['Medrix3', 636, true],
] as const)('a %s with firmware %i knows gallons: %s', async (model, firmwareVersion, unitIsGPH) => {
  // Each pair of versions lies on both sides of the one from which units are known. Below it,
  // `unitIsGPH` is false, as in the empty record.
  const { device, outcome } = await connect(model, { firmwareVersion, features });
  expect(await outcome(flowSensorsOf(device).read(SECOND, 'overview'))).toMatchObject({ unitIsGPH });
});

it('raises an alarm when too little flows, unless a feed pause silences it', async () => {
  const { simulated } = await connect('Medrix4', { features });
  const alarms = () => simulated.get(CODES.CODE_MEDRIX4_MISCALARMMASK);
  expect(alarms()).toBe(0);
  // One litre below the threshold of 2000 is enough.
  simulated.set(FLOW, 1999);
  expect(alarms()).toBe(512);
  // 0x20 is bit 5, so feed pause 1 silences the alarm.
  simulated.set(PROPS, 0x20);
  simulated.set(CODES.CODE_MEDRIX4_FEEDPAUSE_ACTIVITYSTATE, 2);
  expect(alarms()).toBe(0);
});

// In a bypass the amount is divided by the share: 6.22 / 0.5 gives 12.44. The last row shows that
// the share doesn't count without a bypass.
it.each([
  [0, false, 100, 1.4],
  [1, true, 50, 12.44],
  [2, true, 25, 49.6],
  [2, false, 25, 12.4],
])('model %i, in a bypass: %s, with %i %% of the water: %d mL a pulse', (model, bypassMode, bypassAmount, amount) => {
  expect(amountPerPulse({ model, bypassMode, bypassAmount })).toBe(amount);
});
