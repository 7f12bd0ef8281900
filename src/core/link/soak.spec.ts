// @vitest-environment node

import type { Faults, SimulatedDevice } from '@simulator/device-types';
import { expect, it, vi } from 'vitest';
import { type ConnectedController, connectController } from '../../../tests/connected-device';

/** Another one is tried with `SOAK_SEED=… npx ng test`. */
const SEED = Number(process.env['SOAK_SEED'] ?? 1);
const MINUTES = 20;

const NUMBERS = [100, 101, 102, 103, 104, 105];
const TEXTS = [110, 111];
const CODES = [...NUMBERS, ...TEXTS];

vi.setConfig({ testTimeout: 60000 });

it.each([
  ['the device bus', 1],
  ['the cloud bus', 2],
  ['the relay', 3],
])(`keeps its word over %s on a bad link (seed ${SEED})`, async (_, connectionType) => {
  const random = new Random(SEED * 10 + connectionType);
  const values = Object.fromEntries(CODES.map((code) => [code, NUMBERS.includes(code) ? 0 : '0']));
  const controller = await connectController(connectionType, { values });
  const { device, simulated, links } = controller;
  const user = new User(controller, random);

  const end = Date.now() + MINUTES * 60000;
  while (Date.now() < end) {
    if (random.next() < 0.1) Object.assign(simulated.faults, NO_TROUBLE, trouble(random));
    if (random.next() < 0.01) links.cut();
    user.act();
    await vi.advanceTimersByTimeAsync(600 * random.next());
  }
  Object.assign(simulated.faults, NO_TROUBLE);
  await vi.advanceTimersByTimeAsync(80000);

  expect(user.wrongReads).toEqual([]);
  expect(user.saved.length).toBeGreaterThan(0.9 * user.writes.length);
  expectWordKept(user.writes, simulated);

  device.destroy();
  await vi.advanceTimersByTimeAsync(2000);
  expect([vi.getTimerCount(), links.count]).toEqual([0, 0]);
});

/** Gives the same numbers for the same seed. */
class Random {
  constructor(private state: number) {}

  /** From 0 to 1. */
  next(): number {
    this.state = (this.state * 48271) % 2147483647;
    return this.state / 2147483647;
  }

  pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.next() * list.length)]!;
  }
}

const NO_TROUBLE = {
  silent: false,
  dropReplies: 0,
  refuse: new Set<number>(),
  mute: new Set<number>(),
  refuseConnections: false,
  split: undefined,
  truncate: undefined,
  delay: undefined,
  foreignCloudId: undefined,
};

function trouble(random: Random): Partial<Faults> {
  return random.pick<Partial<Faults>>([
    {},
    { dropReplies: 1 + Math.floor(random.next() * 3) },
    { split: { after: 1 + Math.floor(random.next() * 12), gap: random.next() * 100 } },
    { truncate: 5 + Math.floor(random.next() * 30) },
    { delay: random.next() * 1800 },
    { refuse: new Set([random.pick(CODES)]) },
    { mute: new Set([random.pick(CODES)]) },
    { silent: true },
    { foreignCloudId: 99 },
    { refuseConnections: true },
  ]);
}

interface Write {
  code: number;
  /** Grows with every write, so that an older value can be told from a newer one. */
  value: number;
  sendOnce: boolean;
  outcome?: 'saved' | 'failed';
}

/** Reads and writes at random, and remembers what the app said about it. */
class User {
  readonly writes: Write[] = [];
  /** Values older than one that was already saved. */
  readonly wrongReads: string[] = [];

  constructor(
    private readonly controller: ConnectedController,
    private readonly random: Random,
  ) {}

  get saved(): Write[] {
    return this.writes.filter(({ outcome }) => outcome === 'saved');
  }

  act(): void {
    const code = this.random.pick(CODES);
    if (this.random.next() < 0.5) this.write(code);
    else this.read(code);
  }

  private write(code: number): void {
    const write: Write = { code, value: this.writes.length + 1, sendOnce: this.random.next() < 0.1 };
    const value = TEXTS.includes(code) ? `${write.value}` : write.value;
    this.writes.push(write);
    this.controller.write(code, value, { sendOnce: write.sendOnce }, (outcome) => (write.outcome = outcome));
  }

  private read(code: number): void {
    const isStringData = TEXTS.includes(code);
    const atLeast = this.saved.findLast((write) => write.code === code)?.value ?? 0;
    const maxAge = this.random.pick([0, true, false]);
    this.controller.device.EnqueueCodesForEnquiryAsync([{ code, isStringData }], maxAge).subscribe(([answer]) => {
      const value = Number(isStringData ? answer!.stringData : answer!.data);
      if (answer!.code && !(value >= atLeast)) this.wrongReads.push(`${code} is ${value}, but ${atLeast} was saved`);
    });
  }
}

function expectWordKept(writes: Write[], simulated: SimulatedDevice): void {
  const taken = simulated.writes.map(({ code, value }) => `${code}=${Number(value)}`);
  const timesTaken = ({ code, value }: Write) => taken.filter((write) => write === `${code}=${value}`).length;
  expect(writes.filter(({ outcome }) => !outcome)).toEqual([]);
  expect(writes.filter((write) => write.outcome === 'saved' && !timesTaken(write))).toEqual([]);
  expect(writes.filter((write) => write.sendOnce && timesTaken(write) > 1)).toEqual([]);
  for (const code of CODES) {
    const values = simulated.writes.filter((write) => write.code === code).map(({ value }) => Number(value));
    expect(values).toEqual(values.toSorted((one, other) => one - other));
  }
}
