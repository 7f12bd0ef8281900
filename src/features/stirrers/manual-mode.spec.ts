import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { stirrers } from '@simulator/features/stirrers';
import { expect, it, vi } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { manualModeOf } from './manual-mode';
import { STIRRERS } from './stirrer-codes';
import { stirrersOf } from './stirrer.provider';

const STATES = CODES.CODE_MEDRIX4_STIRRER_ALLSTATES;

/** Stirrers that run all the time, as the bits of a mask. */
async function connected(running: number) {
  const { device, join, simulated, wait } = await connect('Medrix4', { features: [stirrers] });
  const run = (mask: number) => {
    for (let index = 0; index < 4; index++) {
      const code = CODES.CODE_MEDRIX4_STIRRER1_PROPS + 1000 * Math.floor(index / 2) + 4 * (index % 2);
      simulated.set(code, (mask >> index) & 1 ? 1 << 4 : 0);
      simulated.set(code + 2, 65535 * 2);
    }
  };
  run(running);
  const mode = manualModeOf(device);
  let shown = [0, 1, 2, 3].map((resourceIndex) => ({ ...STIRRERS.empty, resourceIndex }));
  stirrersOf(device)
    .follow(() => shown, 'overview')
    .subscribe(
      (change) =>
        (shown = shown.map((one) => (one.resourceIndex === change.resourceIndex ? { ...one, ...change } : one))),
    );
  return {
    mode,
    join,
    simulated,
    wait,
    run,
    written: () => simulated.writes.splice(0).map(({ value }) => value),
    /** What the rows show. */
    rows: () => shown.reduce((mask, one) => mask | (mode.isRunning(one) ? 1 << one.resourceIndex : 0), 0),
  };
}

it('holds the stirrers as they run and as they are chosen, until the mode ends', async () => {
  const { mode, wait, written, rows } = await connected(5);
  await wait(100);
  mode.enable(true);
  await wait(1900);
  expect([mode.switchesActivated(), rows(), written()]).toEqual([false, 5, []]);
  await wait(600);
  expect(written()).toEqual([5]);
  mode.choose(1, true);
  await wait(500);
  mode.choose(0, false);
  for (let i = 0; i < 100; i++) {
    await wait(100);
    expect(rows()).toBe(6);
  }
  expect(written()).toEqual(Array(5).fill(6));
  mode.enable(false);
  await wait(10_000);
  expect([rows(), written()]).toEqual([5, []]);
});

it('never takes up again what was chosen in an earlier manual mode', async () => {
  const { mode, simulated, wait, written } = await connected(1);
  mode.enable(true);
  await wait(2500);
  mode.choose(2, true);
  await wait(2000);
  expect(written()).toEqual([1, 5]);
  mode.enable(false);
  await wait(6000);
  simulated.faults.readDelays[STATES] = 3000;
  mode.enable(true);
  await wait(4500);
  expect([mode.switchesActivated(), written()]).toEqual([false, []]);
  await wait(10_000);
  expect(new Set(written())).toEqual(new Set([1]));
});

it.each([
  ['the link was gone', true],
  ['the phone slept', false],
])('asks anew what runs after %s for so long that the device has left the mode', async (_, isSilent) => {
  const { mode, simulated, wait, run, written } = await connected(1);
  mode.enable(true);
  await wait(2500);
  mode.choose(2, true);
  await wait(2000);
  written();
  simulated.faults.silent = isSilent;
  if (isSilent) simulated.faults.dropRequests = 1000;
  // Fake time stands still while the clock goes on.
  else vi.setSystemTime(Date.now() + 60_000);
  run(2);
  await wait(6000);
  if (isSilent) expect(mode.switchesActivated()).toBe(false);
  simulated.faults.silent = false;
  simulated.faults.dropRequests = 0;
  await wait(15_000);
  expect([mode.enabled(), mode.switchesActivated(), new Set(written())]).toEqual([true, true, new Set([2])]);
});

it('starts and stops nothing that nobody touched, however late the device answers', async () => {
  const { mode, simulated, wait, written } = await connected(5);
  simulated.faults.delay = 3000;
  mode.enable(true);
  for (let second = 0; second < 60; second++) {
    await wait(1000);
    if (second > 20) mode.choose(1, true);
  }
  expect(written().filter((mask) => (Number(mask) | 2) !== 7)).toEqual([]);
});

it('ends when the device refuses to be switched', async () => {
  const { mode, simulated, wait } = await connected(1);
  mode.enable(true);
  await wait(2500);
  simulated.faults.refuse.add(STATES);
  await wait(4000);
  expect([mode.enabled(), mode.switchesActivated()]).toEqual([false, false]);
});

it('keeps what two phones choose, and of the same stirrer the later choice', async () => {
  const { mode, join, simulated, wait, run, rows } = await connected(1);
  const other = manualModeOf(join());
  const runs = async (seconds: number) => {
    const masks = new Set<unknown>();
    for (let i = 0; i < 10 * seconds; i++, await wait(100)) masks.add(simulated.get(STATES));
    return [...masks];
  };
  mode.enable(true);
  await wait(700);
  other.enable(true);
  await wait(2500);
  // In manual mode nothing else starts them.
  run(15);
  mode.choose(1, true);
  other.choose(2, true);
  await wait(6000);
  expect([await runs(10), rows()]).toEqual([[7], 7]);
  other.choose(1, false);
  await wait(5000);
  expect([await runs(10), rows()]).toEqual([[5], 5]);
  other.enable(false);
  expect([await runs(10), rows()]).toEqual([[5], 5]);
});
