// @vitest-environment node

import type { DeviceOptions } from '@simulator/device-types';
import { expect, it, vi } from 'vitest';
import { connect, type ConnectedController, connectController } from '../../../tests/connected-device';

const [TCP, LOCAL_CLOUD_BUS, RELAY] = [1, 2, 3];

const HOUR = 3_600_000;

const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

interface Case {
  /** What must not happen to people, whatever happens to the link. */
  it: string;
  on: number;
  faults?: DeviceOptions['faults'];
  /** Runs over an open link to a device with the number 5 in code 100, 6 in 102 and the text "abc" in 101. */
  when: (controller: ConnectedController) => unknown;
  /** Seconds until everything must have happened. */
  within: number;
  events: string[];
  /** What the device has taken, in order. */
  writes?: (number | string)[];
}

const names = Array.from({ length: 30 }, (_, i) => `name ${i}`);

const cases: Case[] = [
  {
    it: 'writes no old value over a new one when an acknowledgement is lost',
    on: TCP,
    when: ({ simulated, write }) => {
      simulated.faults.dropReplies = 1;
      write(100, 10);
      write(100, 20);
    },
    within: 5,
    events: ['100 saved 10', '100 saved 20'],
    writes: [10, 20],
  },
  {
    it: 'answers at once all who ask for the same when the first question was lost',
    on: LOCAL_CLOUD_BUS,
    when: ({ simulated, read }) => {
      simulated.faults.dropRequests = 1;
      read(100);
      read(100);
    },
    within: 1.3,
    events: ['100 is 5', '100 is 5'],
  },
  {
    it: 'saves a long row of texts over a slow link',
    on: RELAY,
    faults: { delay: 300 },
    when: ({ write }) => names.forEach((name) => write(101, name)),
    within: 10,
    events: names.map((name) => `101 saved ${name}`),
    writes: names,
  },
  {
    it: 'does not choke a slow device by what it asks again and again',
    on: RELAY,
    faults: { delay: 1500 },
    when: async ({ follow, write }) => {
      follow(102, 100);
      await seconds(60);
      write(100, 7);
    },
    within: 6,
    events: ['102 shows 6', '100 saved 7'],
  },
  {
    it: 'lets a save pass what has waited long to be read, one by one',
    on: TCP,
    faults: { delay: 700 },
    when: async ({ device, write }) => {
      for (let code = 200; code < 220; code++) device.activityStates.registerCodes(() => [{ code }]).subscribe();
      await seconds(30);
      write(100, 7);
    },
    within: 3,
    events: ['100 saved 7'],
  },
  {
    it: 'tells that a value was refused by the cloud bus',
    on: LOCAL_CLOUD_BUS,
    faults: { refuse: new Set([100]) },
    when: ({ write }) => write(100, 7),
    within: 0.1,
    events: ['100 refused 7'],
  },
  {
    it: 'tells that a value was refused by the device bus, but not at the first disturbance',
    on: TCP,
    faults: { refuse: new Set([100]) },
    when: ({ write }) => write(100, 7),
    within: 2.1,
    events: ['100 refused 7'],
  },
  {
    it: 'tells that a text was never taken',
    on: TCP,
    faults: { mute: new Set([101]) },
    when: ({ write }) => write(101, 'x'),
    within: 71,
    events: ['101 unanswered x'],
  },
  {
    it: 'does not take an acknowledgement for a value',
    on: LOCAL_CLOUD_BUS,
    when: ({ read, write }) => {
      write(100, 7);
      read(100);
    },
    within: 0.2,
    events: ['100 saved 7', '100 is 7'],
  },
  {
    it: 'does not take a value for an acknowledgement',
    on: LOCAL_CLOUD_BUS,
    when: async ({ read, write, simulated }) => {
      read(100);
      await seconds(0.1);
      simulated.faults.silent = true;
      read(100, { maxAge: 'known' });
      write(100, 7);
    },
    within: 5,
    events: ['100 is 5', '100 is 5'],
  },
  {
    it: 'does not take the late acknowledgement of one write for that of the next',
    on: TCP,
    faults: { delay: 1300, refuse: new Set([102]) },
    when: ({ write }) => {
      write(100, 7);
      write(102, 8);
    },
    within: 20,
    events: ['100 saved 7', '102 refused 8'],
    writes: [7],
  },
  {
    it: 'writes once when the answer comes at once',
    on: TCP,
    faults: { delay: 0 },
    when: ({ write }) => write(100, 7),
    within: 3,
    events: ['100 saved 7'],
    writes: [7],
  },
  {
    it: 'writes what is read at the same time',
    on: TCP,
    when: ({ read, write }) => {
      read(102);
      read(100);
      write(100, 7);
      read(100);
    },
    within: 1,
    events: ['100 saved 7', '102 is 6', '100 is 7', '100 is 7'],
    writes: [7],
  },
  {
    it: 'lets no late answer bring the old value back',
    on: TCP,
    faults: { delay: 1200 },
    when: async ({ read, write }) => {
      read(100);
      await seconds(0.5);
      write(100, 9);
    },
    within: 15,
    events: ['100 saved 9', '100 is 9'],
  },
  {
    it: 'follows live values again after a long silence',
    on: TCP,
    when: async ({ follow, simulated }) => {
      follow(100, 100);
      await seconds(0.5);
      simulated.faults.silent = true;
      await seconds(100);
      simulated.set(100, 8);
      simulated.faults.silent = false;
    },
    within: 12,
    events: ['100 shows 5', '100 is silent', '100 shows 8'],
  },
  {
    it: 'follows live values again after the device was gone for long',
    on: TCP,
    when: async ({ follow, simulated, links }) => {
      follow(100, 100);
      await seconds(0.5);
      simulated.faults.refuseConnections = true;
      links.cut();
      await seconds(100);
      simulated.set(100, 8);
      simulated.faults.refuseConnections = false;
    },
    within: 12,
    events: ['100 shows 5', '100 is silent', '100 shows 8'],
  },
  {
    it: 'shows live values as they arrive, however long the period',
    on: RELAY,
    when: ({ follow }) => follow(100, 500),
    within: 0.2,
    events: ['100 shows 5'],
  },
  {
    it: 'reads nothing out of the missing rest of a message',
    on: LOCAL_CLOUD_BUS,
    when: async ({ read, simulated }) => {
      simulated.faults.truncate = 17;
      [102, 100, 0].forEach((code) => read(code));
      await seconds(0.5);
      simulated.faults.truncate = undefined;
    },
    within: 2,
    events: ['102 is 6', '100 is 5', '0 is 753'],
  },
  {
    it: 'starts nothing twice when an acknowledgement is lost',
    on: TCP,
    when: ({ command, simulated }) => {
      simulated.faults.dropReplies = 1;
      command(100, 1);
    },
    within: 10,
    events: ['100 perhaps taken 1'],
    writes: [1],
  },
  {
    it: 'writes a code as often as it stands in a list',
    on: LOCAL_CLOUD_BUS,
    when: ({ write }) => [1, 2, 1].forEach((value) => write(100, value)),
    within: 0.2,
    events: ['100 saved 1', '100 saved 2', '100 saved 1'],
    writes: [1, 2, 1],
  },
  {
    it: 'reads a text after a long silence, and takes the silence for no empty text',
    on: TCP,
    when: async ({ read, simulated }) => {
      simulated.faults.silent = true;
      read(101, { isStringData: true });
      await seconds(6);
      simulated.faults.silent = false;
    },
    within: 5,
    events: ['101 is abc'],
  },
  {
    it: 'goes on without a text that the device keeps silent about while it answers others',
    on: TCP,
    faults: { mute: new Set([101]) },
    when: ({ read }) => read(101, { isStringData: true }),
    within: 8,
    events: ['101 is undefined'],
  },
  {
    it: 'keeps what is measured moving while a hundred names are read',
    on: RELAY,
    faults: { delay: 400 },
    when: async ({ device, simulated, follow }) => {
      for (let code = 300; code < 400; code++)
        device.enqueueCodesForEnquiryAsync([{ code, isStringData: true }]).subscribe();
      follow(100, 500);
      await seconds(8);
      simulated.set(100, 8);
    },
    within: 3,
    events: ['100 shows 5', '100 shows 8'],
  },
  {
    it: 'reads several names at once where only the way is slow',
    on: RELAY,
    faults: { distance: 1000 },
    when: ({ simulated, read }) => {
      for (let code = 300; code < 340; code++) simulated.set(code, 'abc');
      for (let code = 300; code < 340; code++) read(code, { isStringData: true });
    },
    within: 15,
    events: Array.from({ length: 40 }, (_, i) => `${300 + i} is abc`),
  },
  {
    it: 'asks no more for what nobody waits for',
    on: RELAY,
    when: async ({ read }) => {
      const page = Array.from({ length: 100 }, () => read(101, { isStringData: true }));
      await seconds(0.05);
      page.forEach((name) => name.unsubscribe());
      read(100);
    },
    within: 0.3,
    events: ['100 is 5'],
  },
  {
    it: 'saves the last value of a slider at once, and few of those before',
    on: RELAY,
    when: async ({ write }) => {
      for (let level = 1; level < 60; level++) {
        const moved = write(100, level);
        await seconds(0.03);
        moved.unsubscribe();
      }
      write(100, 60);
    },
    within: 0.3,
    events: ['100 saved 60'],
  },
  {
    it: 'keeps other live values moving beside one that is never answered',
    on: TCP,
    faults: { mute: new Set([102]) },
    when: async ({ follow, simulated }) => {
      [102, 100].forEach((code) => follow(code, 500));
      await seconds(30);
      simulated.set(100, 8);
    },
    within: 2.5,
    events: ['100 shows 5', '102 is silent', '100 shows 8'],
  },
  {
    it: 'follows live values again as soon as the link is given back',
    on: TCP,
    when: async ({ device, follow, simulated }) => {
      follow(100, 100);
      await seconds(0.5);
      device.socket.stopBusAndScheduler();
      await seconds(10);
      simulated.set(100, 8);
      device.socket.reconnectCommunicationProtocolBus();
    },
    within: 0.1,
    events: ['100 shows 5', '100 shows 8'],
  },
  {
    it: 'believes no single refusal, which may be a disturbed code',
    on: TCP,
    faults: { refuse: new Set([100]) },
    when: async ({ read, write, simulated }) => {
      write(100, 7);
      read(102);
      await seconds(0.01);
      simulated.faults.refuse.clear();
    },
    within: 1,
    events: ['100 saved 7', '102 is 6'],
  },
  {
    it: 'sends nothing that would arrive as something else',
    on: LOCAL_CLOUD_BUS,
    when: ({ write }) => {
      write(100, 2 ** 32 + 5);
      write(101, 'x'.repeat(300));
      write(-1, 7);
    },
    within: 0.1,
    events: ['100 refused 4294967301', `101 refused ${'x'.repeat(300)}`, '-1 refused 7'],
    writes: [],
  },
  {
    it: 'joins what arrives in two pieces',
    on: TCP,
    faults: { split: { after: 8, gap: 30 } },
    when: ({ read, write }) => {
      read(101, { isStringData: true });
      write(100, 7);
    },
    within: 0.5,
    events: ['100 saved 7', '101 is abc'],
    writes: [7],
  },
  {
    it: 'takes no values of another device from the relay',
    on: RELAY,
    faults: { foreignCloudId: 99 },
    when: ({ read }) => read(100),
    within: 5,
    events: [],
  },
  {
    it: 'takes an unknown cloud id from a device that is near',
    on: LOCAL_CLOUD_BUS,
    faults: { foreignCloudId: 99 },
    when: ({ read }) => read(100),
    within: 0.2,
    events: ['100 is 5'],
  },
  {
    it: 'finishes a save after the link was cut',
    on: TCP,
    when: async ({ write, links }) => {
      write(100, 7);
      links.cut();
    },
    within: 2,
    events: ['100 saved 7'],
    writes: [7],
  },
  {
    it: 'writes nothing an hour late when the phone has slept, but stops and reads what it was to',
    on: TCP,
    when: async ({ write, command, read, links, simulated }) => {
      simulated.faults.refuseConnections = true;
      links.cut();
      write(100, 7);
      command(100, 8, 'repeat');
      command(102, 9, 'stop');
      read(101, { isStringData: true });
      await seconds(5);
      vi.setSystemTime(Date.now() + HOUR);
      simulated.faults.refuseConnections = false;
    },
    within: 30,
    events: ['100 unanswered 7', '100 perhaps taken 8', '102 taken 9', '101 is abc'],
    writes: [9],
  },
  {
    it: 'goes on after the protocol was changed in the middle of an answer',
    on: 0,
    when: ({ device, read, write }) => {
      device
        .enqueueCodesForEnquiryAsync([{ code: 102 }])
        .subscribe(() => device.socket.reconnectCommunicationProtocolBus(LOCAL_CLOUD_BUS));
      read(100);
      write(100, 7);
    },
    within: 2,
    events: ['100 saved 7', '100 is 7'],
    writes: [7],
  },
];

it('gives nothing up that only waits for its turn on a slow link', async () => {
  const codes = Array.from({ length: 80 }, (_, i) => 200 + i);
  const values = Object.fromEntries(codes.map((code) => [code, code]));
  const faults = { delay: 1200, mute: new Set([300]) };
  const { read, events } = await connectController(TCP, { values, faults });
  for (const code of [300, ...codes]) read(code);
  await seconds(180);
  expect(events.toSorted()).toEqual([...codes.map((code) => `${code} is ${code}`), '300 unanswered']);
});

it('hands over a list only with all that was asked for, also when an answer comes twice', async () => {
  const faults = { readDelays: { 200: 2300 }, mute: new Set([201]) };
  const { device, simulated } = await connectController(LOCAL_CLOUD_BUS, { values: { 200: 7, 201: 8 }, faults });
  const lists: unknown[] = [];
  const codes = [{ code: 200 }, { code: 201 }];
  device.enqueueCodesForEnquiryAsync(codes).subscribe((list) => lists.push(list.map(({ data }) => data)));
  await seconds(15);
  expect(lists).toEqual([]);
  simulated.faults.mute.clear();
  await seconds(10);
  expect(lists).toEqual([[7, 8]]);
});

it('takes a device that keeps silent about many texts for none that is gone', async () => {
  const codes = Array.from({ length: 20 }, (_, i) => 200 + i);
  const { device, read, events } = await connectController(TCP, { faults: { mute: new Set(codes) } });
  await seconds(1);
  const states: number[] = [];
  device.connectionStatus$.subscribe((state) => states.push(state));
  for (const code of codes) read(code, { isStringData: true });
  await seconds(85);
  expect([states, events]).toEqual([[1], codes.map((code) => `${code} is undefined`)]);
});

it.each([
  ['other firmware', { 0: 754 }],
  ['another serial number', { 6: 12119102 }],
])('sends nothing that still waits to a device that has %s after a cut', async (_, changes) => {
  const { device, links, simulated, wait } = await connect('Medrix4', { connectionType: TCP });
  const lost = vi.fn();
  device.identity.lost$.subscribe(lost);
  links.cut();
  device.save([{ code: 16, data: 7 }]).subscribe({ error: () => undefined });
  await wait(2000);
  expect(simulated.writes.splice(0).length).toBe(1);

  links.cut();
  device.save([{ code: 16, data: 8 }]).subscribe({ error: () => undefined });
  for (const [code, value] of Object.entries(changes)) simulated.set(Number(code), value);
  await wait(30_000);
  expect([lost.mock.calls.length, simulated.writes]).toEqual([1, []]);
});

it('knows a device again whose Wi-Fi module has told the firmware from before an update', async () => {
  const { join, links, simulated, wait, outcome } = await connect('Medrix4', { connectionType: TCP });
  const device = join();
  const installed = device.firmwareVersion;
  device.firmwareVersion = 740;
  await outcome(device.loadDetailedSystemInformation());
  const lost = vi.fn();
  device.identity.lost$.subscribe(lost);
  links.cut();
  device.save([{ code: 16, data: 7 }]).subscribe();
  await wait(5000);
  expect([device.firmwareVersion, lost.mock.calls.length, simulated.writes.length]).toEqual([installed, 0, 1]);
});

it('marks what is old, and opens the link anew, as soon as people look at the app again', async () => {
  const { device, follow, simulated, events } = await connectController(LOCAL_CLOUD_BUS, { values: { 100: 5 } });
  follow(100, 5000);
  await seconds(10);
  device.wake();
  vi.setSystemTime(Date.now() + HOUR);
  // The link seems to be open, and isn't.
  simulated.faults.dropRequests = 1;
  simulated.set(100, 6);
  device.wake();
  expect(events).toEqual(['100 shows 5', '100 is silent']);
  await seconds(2);
  expect(events).toEqual(['100 shows 5', '100 is silent', '100 shows 6']);
});

it('speaks at once with a controller that was switched off, also in the time that all keep quiet for silent ones', async () => {
  const { device, simulated, links, wait } = await connect('Medrix4', { connectionType: TCP });
  device.connectionStatus$.subscribe();
  await wait(5000);
  simulated.faults.refuseConnections = true;
  links.cut();
  // That begins with each minute.
  await wait(120_000 - (Date.now() % 60_000));
  simulated.faults.refuseConnections = false;
  const refusedUntil = Date.now();
  while (device.isSilentFor(1000) && Date.now() - refusedUntil < 60_000) await wait(100);
  // So long the link waits between two tries.
  expect(Date.now() - refusedUntil).toBeLessThan(9000);
});

it('is back within seconds after an outage of a minute on the way through the cloud, at whatever time', async () => {
  const { device, simulated, follow, wait } = await connectController(RELAY, { values: { 100: 5 } });
  follow(100, 1000);
  for (const second of [3, 20, 40]) {
    await wait(60_000 - (Date.now() % 60_000) + 1000 * second);
    simulated.faults.silent = true;
    await seconds(60);
    simulated.faults.silent = false;
    await seconds(6);
    expect(device.isSilentFor(3000)).toBe(false);
  }
});

it('notices that the device is silent while the relay is not', async () => {
  const controller = await connectController(RELAY);
  await seconds(1);
  const { deviceStatus$ } = controller.device.socket;
  expect(deviceStatus$.value).toBe(1);
  // Stands for whatever else comes over the relay.
  controller.simulated.faults.foreignCloudId = 99;
  await seconds(10);
  expect(deviceStatus$.value).toBe(0);
});

it.each(cases)('$it', async ({ on, faults, when, within, events, writes }) => {
  const values = { 100: 5, 101: 'abc', 102: 6 };
  const controller = await connectController(on, { values, faults });
  await seconds(0.1);
  await when(controller);
  await seconds(within);
  expect(controller.events).toEqual(events);
  if (writes) expect(controller.simulated.writes.map(({ value }) => value)).toEqual(writes);
});
