// @vitest-environment node

import { expect, it, vi } from 'vitest';
import { connectController } from '../../../tests/connected-device';
import { ReadOnlyError } from './errors';

const [TCP, LOCAL_CLOUD_BUS, RELAY] = [1, 2, 3];
const LINKS = [TCP, LOCAL_CLOUD_BUS, RELAY];
const [DOSE, STOP] = [100, 102];

const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

async function start(connectionType: number) {
  const controller = await connectController(connectionType, { values: { [DOSE]: 0, [STOP]: 0 } });
  await seconds(1.5);
  const taken = () => controller.simulated.writes.map(({ value }) => value);
  return { ...controller, taken };
}

it.each(LINKS)('starts once, and says when it is not known whether (link %i)', async (link) => {
  const { command, simulated, events, taken } = await start(link);
  command(DOSE, 1);
  await seconds(1);
  simulated.faults.dropReplies = 1;
  command(DOSE, 2);
  await seconds(10);
  simulated.faults.refuse.add(DOSE);
  command(DOSE, 3);
  await seconds(10);
  expect(events).toEqual([`${DOSE} taken 1`, `${DOSE} perhaps taken 2`, `${DOSE} refused 3`]);
  expect(taken()).toEqual([1, 2]);
});

it.each(LINKS)('starts nothing for a finger that has gone while the link was away (link %i)', async (link) => {
  const { command, simulated, links, taken } = await start(link);
  simulated.faults.refuseConnections = true;
  links.cut();
  const press = command(DOSE, 1);
  await seconds(2);
  press.unsubscribe();
  simulated.faults.refuseConnections = false;
  await seconds(60);
  expect(taken()).toEqual([]);
});

it.each(LINKS)('sends a stop in the same turn, past all that waits (link %i)', async (link) => {
  const { device, write, command, simulated, taken } = await start(link);
  simulated.faults.delay = 300;
  for (let i = 1; i < 9; i++) write(DOSE, i);
  await seconds(0.1);
  simulated.faults.delay = 0;
  command(STOP, 99, 'stop');
  // A closing page gets no other turn.
  device.socket.scheduler.pause();
  await seconds(1);
  expect(taken()).toEqual([1, 99]);
});

it.each(LINKS)('repeats a stop until it is taken, also when the device has been left (link %i)', async (link) => {
  const { device, command, simulated, links, taken } = await start(link);
  simulated.faults.refuseConnections = true;
  links.cut();
  command(STOP, 1, 'stop').unsubscribe();
  await seconds(900);
  device.destroy();
  command(STOP, 2, 'stop');
  await seconds(200);
  expect(taken()).toEqual([]);
  simulated.faults.refuseConnections = false;
  await seconds(30);
  expect(new Set(taken())).toEqual(new Set([1, 2]));
  expect([links.count, vi.getTimerCount()]).toEqual([0, 0]);

  command(STOP, 3, 'stop');
  await seconds(1);
  expect(taken().at(-1)).toBe(3);
  expect([links.count, vi.getTimerCount()]).toEqual([0, 0]);

  simulated.faults.refuseConnections = true;
  command(STOP, 4, 'stop');
  await seconds(330);
  expect([links.count, vi.getTimerCount()]).toEqual([0, 0]);
});

it('lets no stop undo a newer start of the same code', async () => {
  const { command, simulated, taken } = await start(TCP);
  simulated.faults.mute.add(DOSE);
  command(DOSE, 0, 'stop');
  await seconds(3);
  simulated.faults.mute.clear();
  command(DOSE, 1, 'start');
  await seconds(10);
  expect(taken().at(-1)).toBe(1);
});

it('lets nothing pass that this user may not write', async () => {
  const { device, outcome, taken } = await start(RELAY);
  device.myQuarvProps = { ...device.myQuarvProps, ReadWrite: false };
  const tries = [device.save([{ code: DOSE, data: 1 }]), device.command(DOSE, 1), device.command(STOP, 1, 'stop')];
  for (const one of tries) expect(await outcome(one)).toBeInstanceOf(ReadOnlyError);
  expect(taken()).toEqual([]);
});
