import { feedPauses } from '@simulator/features/feed-pauses';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { feedPausesOf, runningPausesOf } from './feedpause.provider';

const COMMAND = 10406;
const [START, STOP] = [131330, 131074];
const THIRD_MODE = 2314;

it.each([
  { what: 'only the duration', changes: { duration: 12 }, words: [12] },
  { what: 'the filter', changes: { FilterOff: true }, words: [0x537] },
  { what: 'another timer', changes: { TimerIndex: 3 }, words: [0x336] },
  { what: 'no feeder any more', changes: { FeederIndex: -1 }, words: [0x502] },
  { what: 'the filter where there are no feeders', firmwareVersion: 739, changes: { FilterOff: true }, words: [0x503] },
])('saves $what, and else what another phone has set', async ({ changes, words, firmwareVersion }) => {
  const options = { features: [feedPauses], ...(firmwareVersion && { firmwareVersion }) };
  const { device, simulated, outcome } = await connect('Medrix4', options);
  const pauses = feedPausesOf(device);
  const pause = await outcome(pauses.read({ resourceIndex: 2 }, 'all'));
  expect(pause).toMatchObject({ duration: 5, FilterOff: false, TimerIndex: -1, FeederIndex: firmwareVersion ? -1 : 0 });
  simulated.set(THIRD_MODE, 0x536);
  expect(await outcome(pauses.write(pause, changes))).toBe(true);
  expect(simulated.writes.map(({ value }) => value)).toEqual(words);
});

it('finds the pauses of the first small controllers, which tell no layout', async () => {
  const { device, simulated, outcome } = await connect('MedrixMini', { firmwareVersion: 118 });
  simulated.set(1313, 7);
  expect(await outcome(feedPausesOf(device).read({ resourceIndex: 1 }, 'all'))).toMatchObject({ duration: 7 });
});

it('asks old firmware for no names', async () => {
  const { device, outcome } = await connect('Medrix4', { firmwareVersion: 714, features: [feedPauses] });
  expect(await outcome(feedPausesOf(device).read({ resourceIndex: 0 }, 'all'))).toMatchObject({ description: '' });
});

it('starts and stops a pause, and follows what others do', async () => {
  const { device, simulated, wait, outcome } = await connect('Medrix4', { features: [feedPauses] });
  const running = runningPausesOf(device);
  running.live.subscribe();
  await wait(100);
  const shown = () => [0, 1, 2, 3].filter((index) => running.isActive(index));

  await outcome(running.start(2, 5), 4);
  expect([shown(), Math.ceil(running.timeLeft(2)! / 1000)]).toEqual([[2], 297]);
  await outcome(running.stop(2), 4);
  expect(shown()).toEqual([]);
  expect(new Set(simulated.writes.map(({ value }) => value))).toEqual(new Set([START, STOP]));

  simulated.set(COMMAND, START);
  await wait(2000);
  expect([shown(), running.timeLeft(2)]).toEqual([[2], undefined]);
  // It ends by itself.
  await wait(5 * 60_000);
  expect(shown()).toEqual([]);
});
