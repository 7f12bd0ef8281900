// @vitest-environment node

import type { QuarvDevice } from '@core/model/quarv-device';
import type { Faults } from '@simulator/device-types';
import { type BusDevice, busDevices } from '@simulator/features/bus-devices';
import { concat, timer } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { connectController } from '../../../tests/connected-device';
import { OtherBusDeviceError, UnselectedError } from './errors';

const [TCP, LOCAL_CLOUD_BUS, RELAY] = [1, 2, 3];
const LINKS = [TCP, LOCAL_CLOUD_BUS, RELAY];
const [LEVEL, NAME, SELECTION] = [58100, 58101, 10805];

const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

const powerBar = (serialNumber: number): BusDevice => ({
  ...{ serialNumber, address: 261, type: 17, firmwareVersion: 105 },
  standardCodes: { 100: serialNumber, 101: `bar ${serialNumber}` },
});

async function start(connectionType: number, faults: Partial<Faults> = {}) {
  const features = [busDevices([powerBar(1), powerBar(2)])];
  const controller = await connectController(connectionType, { features, values: { 100: 5 }, faults });
  await controller.outcome(controller.device.readBusDevices(), 30);
  controller.simulated.writes.length = 0;
  return controller;
}

it.each(LINKS)('reads, follows and saves each device on the bus as the one that was meant (link %i)', async (link) => {
  const { read, write, follow, simulated, events } = await start(link);
  for (const busDevice of [0, 1]) {
    read(LEVEL, { busDevice, maxAge: 900_000 });
    read(NAME, { busDevice, isStringData: true });
  }
  await seconds(10);
  // Numbers come before names.
  expect(events.splice(0)).toEqual([
    `${LEVEL} of 0 is 1`,
    `${LEVEL} of 1 is 2`,
    `${NAME} of 0 is bar 1`,
    `${NAME} of 1 is bar 2`,
  ]);

  write(LEVEL, 7, { busDevice: 0 });
  write(NAME, 'x', { busDevice: 1 });
  follow(LEVEL, 1000, { busDevice: 1 });
  await seconds(10);
  expect(events).toHaveLength(3);
  const held = (busDevice: number, code: number) => {
    simulated.set(SELECTION, busDevice);
    return simulated.get(code);
  };
  expect([held(0, LEVEL), held(0, NAME), held(1, LEVEL), held(1, NAME)]).toEqual([7, 'bar 1', 2, 'x']);
});

it.each(LINKS)('saves where it was meant while another phone uses the bus (link %i)', async (link) => {
  const { join, write, simulated, events } = await start(link);
  const other: QuarvDevice = join();
  const seen = new Set<unknown>();
  other.activityStates
    .registerCodes(() => [{ code: LEVEL, busDevice: 1 }], 0)
    .subscribe(({ data, isSilent }) => seen.add(isSilent ? 'silent' : data));
  for (let level = 10; level < 70; level++) {
    write(LEVEL, level, { busDevice: 0 });
    await seconds(1 + (level % 7) / 10);
  }
  await seconds(60);
  expect(events).toEqual(Array.from({ length: 60 }, (_, i) => `${LEVEL} of 0 saved ${10 + i}`));
  expect(seen).toEqual(new Set([2]));
  simulated.set(SELECTION, 1);
  expect(simulated.get(LEVEL)).toBe(2);
});

it.each(LINKS)('reaches the devices on the bus also where each answer takes a second (link %i)', async (link) => {
  const { device, read, write, follow, simulated, outcome, events } = await start(link);
  simulated.faults.delay = 1000;
  follow(100, 2500);
  read(LEVEL, { busDevice: 0 });
  await seconds(15);
  write(LEVEL, 7, { busDevice: 1 });
  await seconds(25);
  expect(events.toSorted()).toEqual(['100 shows 5', `${LEVEL} of 0 is 1`, `${LEVEL} of 1 saved 7`]);
  expect(await outcome(device.readBusDevices(), 30)).toHaveLength(2);
});

it('reaches the devices on the bus also where a controller takes one message at a time', async () => {
  const { read, write, events } = await start(TCP, { oneAtATime: true });
  read(LEVEL, { busDevice: 1 });
  await seconds(5);
  write(NAME, 'x', { busDevice: 1 });
  await seconds(5);
  expect(events).toEqual([`${LEVEL} of 1 is 2`, `${NAME} of 1 saved x`]);
});

it('lets nobody wait long for a device on the bus that is mute', async () => {
  const { read, write, follow, simulated, events } = await start(TCP);
  simulated.faults.mute.add(LEVEL);
  follow(LEVEL, 1000, { busDevice: 0 });
  write(LEVEL, 7, { busDevice: 1 });
  for (let value = 7; value < 12; value++) {
    write(100, value);
    read(100);
    await seconds(8);
    expect(events.splice(0).filter((event) => event.startsWith('100'))).toEqual([
      `100 saved ${value}`,
      `100 is ${value}`,
    ]);
  }
  await seconds(60);
  expect(events).toContain(`${LEVEL} of 1 unanswered 7`);
});

it('saves nothing in another device that has got the place, and finds out who is there now', async () => {
  const { device, simulated, outcome } = await start(TCP);
  const first = device.busDevices[0]!;
  device.busDevices = [{ ...first, Serialnumber: 99 }];
  expect(await outcome(device.save([{ code: LEVEL, data: 7, busDevice: 0 }]))).toBeInstanceOf(OtherBusDeviceError);
  expect(simulated.get(LEVEL)).toBe(2);
  expect(device.busDevices.map(({ Serialnumber }) => Serialnumber)).toEqual([1, 2]);
});

it('asks for no code of a device on the bus without saying which', async () => {
  const { device, outcome } = await start(TCP);
  const tries = [device.enqueueCodesForEnquiryAsync([{ code: LEVEL }]), device.save([{ code: NAME, stringData: '' }])];
  for (const one of tries) expect(await outcome<unknown>(one)).toBeInstanceOf(UnselectedError);
});

it('leaves the bus to a task that needs it alone', async () => {
  const { device, read, simulated, events } = await start(TCP);
  const select = device.save([{ code: SELECTION, data: 1 }]);
  const search = device.withBusAlone(concat(select, timer(3000))).subscribe();
  read(LEVEL, { busDevice: 0 });
  read(100);
  await seconds(2.9);
  expect([events.splice(0), simulated.get(SELECTION)]).toEqual([['100 is 5'], 1]);
  await seconds(1);
  expect([search.closed, events]).toEqual([true, [`${LEVEL} of 0 is 1`]]);
});

it.each(LINKS)('keeps the rest moving beside a device on the bus that is silent (link %i)', async (link) => {
  const silent = { ...powerBar(1), mute: [LEVEL, LEVEL + 2, LEVEL + 3, LEVEL + 4] };
  const controller = await connectController(link, { features: [busDevices([silent])], values: { 100: 5 } });
  const { device, outcome } = controller;
  await outcome(device.readBusDevices(), 30);
  device.activityStates.registerCodes(() => silent.mute.map((code) => ({ code, busDevice: 0 }))).subscribe();
  let readings = 0;
  device.activityStates.registerCodes(() => [{ code: 100 }]).subscribe(() => readings++);
  await seconds(120);
  expect(readings).toBeGreaterThan(40);
});

it.each(LINKS)('tells soon that a device on the bus does not take what is written (link %i)', async (link) => {
  const bar = { ...powerBar(1), isSilentlyTaking: true };
  const controller = await connectController(link, { features: [busDevices([bar])] });
  await controller.outcome(controller.device.readBusDevices(), 30);
  const dropping = setInterval(() => controller.simulated.set(LEVEL, 1), 5);
  controller.write(LEVEL, 7, { busDevice: 0 });
  await seconds(25);
  clearInterval(dropping);
  expect(controller.events).toEqual([`${LEVEL} of 0 refused 7`]);
});
