import { feeders } from '@simulator/features/feeders';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { feedersOf, feedingsOf, REST } from './feeder.provider';

const COMMAND = 10406;
const [SECOND_LEVEL, FIRST_PROPS] = [11450, 315];

it('reads what each feeder of a controller tells', async () => {
  const { device, outcome } = await connect('Medrix4', { features: [feeders] });
  const read = (resourceIndex: number) => outcome(feedersOf(device).read({ resourceIndex }, 'all'));
  expect((await outcome(feedersOf(device).installed())).length).toBe(4);
  expect(await read(0)).toMatchObject({ description: 'Flakes', feederFillingLevel: 150, TimerIndex: 4 });
  expect(await read(1)).toMatchObject({ IsAlarm: false, IsWarning: true, IsIRBarrierAlarm: false, TimerIndex: -1 });
  expect(await read(3)).toMatchObject({ feederFillingLevel: 0, IsAlarm: true, IsIRBarrierAlarm: true });
});

it('writes the timer, and no filling level that nobody has changed', async () => {
  const { device, simulated, outcome } = await connect('MedrixMini', { features: [feeders] });
  const feeder = await outcome(feedersOf(device).read({ resourceIndex: 0 }, 'all'));
  await outcome(feedersOf(device).write(feeder, { TimerIndex: 2 }));
  await outcome(feedersOf(device).write(feeder, { TimerIndex: -1 }));
  expect(simulated.writes).toEqual([
    { code: FIRST_PROPS, value: 0x202 },
    { code: FIRST_PROPS, value: 0 },
  ]);
});

it('gives one portion for twenty hurried taps, however late the answer is', async () => {
  const { device, simulated, wait } = await connect('Medrix4', { features: [feeders] });
  const feedings = feedingsOf(device);
  const tap = () => feedings.start(1, REST).subscribe({ error: () => undefined });
  simulated.faults.delay = 20_000;
  for (let taps = 0; taps < 20; taps++) {
    tap();
    await wait(1000);
  }
  expect(feedings.isActive(1)).toBe(true);
  await wait(30_000);
  expect([simulated.writes, feedings.isActive(1)]).toEqual([[{ code: COMMAND, value: 65547 }], false]);
  expect(simulated.get(SECOND_LEVEL)).toBe(34);
});
