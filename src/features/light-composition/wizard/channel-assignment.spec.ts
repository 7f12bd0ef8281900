/*
 * Runs `ChannelAssignment` against a simulated device and compares what is written and what is
 * left after a rollback. `start` connects one device, and each call of its `open` makes a fresh
 * assignment for it that has read the present state, as a newly opened wizard would. The tests
 * cover minimal writes, a change from elsewhere before the rollback, and many random wizards with
 * lost replies.
 */
import { TestBed } from '@angular/core/testing';
import { DEVICE } from '@app/services/current-device';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { illumination } from '@simulator/features/illumination';
import { lightbars } from '@simulator/features/lightbars';
import { oneToTenV } from '@simulator/features/one-to-ten-v';
import { expect, it } from 'vitest';
import { connect } from '../../../../tests/connected-device';
import { ChannelAssignment } from './channel-assignment';
import { LAMP_TYPES, LAMPS, OTHER_LAMP } from './lamp-models';
import { type Lamp, type LampSource, sourcesOf } from './lamp-project';

const { LIGHTBAR_CORVANE, ONETOTENV } = LAMP_TYPES;
const { CODE_MEDRIX4_LIRRALBTYPE: FIRST, CODE_MEDRIX4_1TO10VINT1_FUNCTION: FUNCTION } = CODES;

/** All of the lightbars, and the functions of all interfaces. */
const WATCHED = [
  ...Array.from({ length: 11 }, (_, i) => FIRST + i),
  ...Array.from({ length: 32 }, (_, i) => FUNCTION + 1000 * Math.floor(i / 8) + 3 * (i % 8)),
];

async function start() {
  const { device, simulated, outcome } = await connect('Medrix4', { features: [illumination, lightbars, oneToTenV] });
  TestBed.configureTestingModule({ providers: [ChannelAssignment, { provide: DEVICE, useValue: device }] });
  // The module is reset so that the new assignment has no undo steps of the former one, while the
  // device keeps its state.
  const open = async () => {
    TestBed.resetTestingModule();
    TestBed.configureTestingModule({ providers: [ChannelAssignment, { provide: DEVICE, useValue: device }] });
    const assignment = TestBed.inject(ChannelAssignment);
    await outcome(assignment.readAssignements(), 3);
    return assignment;
  };
  return { simulated, outcome, open };
}

const lamp = (type: Lamp['type'], model: number, isOnBus = false): Lamp => ({
  type,
  parts: [{ model, length: 5, count: 1 }],
  isOnBus,
});
/**
 * Gives each source the channel computed from its output and leaves the given list as it is.
 */
const moved = (sources: readonly LampSource[], channelOf: (output: number) => number) =>
  sources.map((source) => ({ ...source, AssignedIlluminationChannel: channelOf(source.output) }));

it('writes what the device does not have yet, and lets the lamp follow', async () => {
  const { simulated, outcome, open } = await start();
  const assignment = await open();
  const assign = async (lamp: Lamp, sources: readonly LampSource[]) => {
    simulated.writes.length = 0;
    await outcome(assignment.saveAssignment(lamp, sources), 3);
    return simulated.writes.map(({ code, value }) => [code, value instanceof Uint8Array ? [...value].join() : value]);
  };
  const bar = lamp(LIGHTBAR_CORVANE, 0);
  const sources = sourcesOf(bar, assignment.outputsFor(bar), false);
  // The proposal equals what the device already has, so nothing is written and there is nothing to
  // undo.
  expect([await assign(bar, sources), assignment.isChanged]).toEqual([[], false]);
  const channels = moved(sources, (output) => output + 10);
  // Outputs 0, 1, 2, 4 and 5 belong to the lamp and get their number plus 10. Output 3 isn't among
  // its sources and keeps its 3, as do the outputs after 5.
  expect(await assign(bar, channels)).toEqual([[FIRST + 4, '10,11,12,3,14,15,6,7,8,9,0,0,0,0,0,0']]);
  // The assignment reads the device anew before each write, so the same wish finds no difference
  // the second time.
  expect(await assign(bar, channels)).toEqual([]);
  // Another kind of lightbar with the same colours.
  expect(await assign(lamp(LIGHTBAR_CORVANE, 13), [])).toEqual([[FIRST, 3]]);

  const other = lamp(ONETOTENV, OTHER_LAMP);
  const interfaces = sourcesOf(other, assignment.outputsFor(other), false);
  // The third, fourth and fifth drive a heater, a feeder and a pump.
  expect(await assign(other, interfaces)).toEqual([[FUNCTION + 15, 5 * 64]]);
  await outcome(assignment.rollbackAssignment());
  // Both kinds of writes are taken back by the one rollback, the lightbar as well as the
  // interface.
  expect([simulated.get(FIRST), simulated.get(FUNCTION + 15), assignment.isChanged]).toEqual([1, 31 << 11, false]);
});

it('takes nothing back that others have changed since', async () => {
  const { simulated, outcome, open } = await start();
  const assignment = await open();
  const other = lamp(ONETOTENV, OTHER_LAMP);
  const sources = sourcesOf(other, assignment.outputsFor(other), false);
  await outcome(assignment.saveAssignment(other, sources), 3);
  const [changed, heater] = [FUNCTION + 15, 3 << 11];
  // Stands for a change from elsewhere, made after the assignment has written and before it rolls
  // back.
  simulated.set(changed, heater);
  await outcome(assignment.rollbackAssignment());
  // The undo step finds another value than the one written and leaves it. The steps are dropped
  // all the same, so `isChanged` is false.
  expect([simulated.get(changed), assignment.isChanged]).toEqual([heater, false]);
});

it('leaves no trace of fifty wizards that were broken off', async () => {
  const { simulated, outcome, open } = await start();
  let seed = 7;
  // The numbers are the same in each run, so a failure can be repeated. From seed 7 the first
  // product is 337897, and `random(4)` gives 1: the first wizard takes one step.
  const random = (below: number) => (seed = (seed * 48_271) % 2_147_483_647) % below;
  // A list of bytes that was never used may have become longer.
  const state = () => WATCHED.map((code) => `${code}: ${simulated.get(code)}`.replace(/(,?\b0)+$/, ''));
  const before = state();
  let written = 0;
  for (let wizard = 0; wizard < 50; wizard++) {
    const assignment = await open();
    for (let step = random(4); step > 0; step--) {
      const type = random(4) as Lamp['type'];
      const { models } = LAMPS[type];
      const chosen = lamp(type, models[random(models.length)]!, random(2) === 1);
      const sources = sourcesOf(chosen, assignment.outputsFor(chosen), random(2) === 1);
      // Nobody hears that the device has taken it.
      if (random(4) === 0) simulated.faults.dropReplies = 3;
      // Channels range from -1 to 19; a source with -1 is left out by `saveAssignment`.
      const channels = moved(sources, () => random(21) - 1);
      await outcome(assignment.saveAssignment(chosen, channels), 2);
    }
    written += Number(assignment.isChanged);
    // Replies must arrive again, because the undo steps read the device before they write.
    simulated.faults.dropReplies = 0;
    await outcome(assignment.rollbackAssignment());
    // The number of the wizard is part of both lists only to show in a failure which one left a
    // trace.
    expect([wizard, ...state()]).toEqual([wizard, ...before]);
  }
  // Guards the test itself: if hardly any wizard had written something, equal states would prove
  // little.
  expect(written).toBeGreaterThan(20);
});
