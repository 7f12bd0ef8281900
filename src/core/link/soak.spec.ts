import type { Faults } from '@simulator/device-types';
import { afterEach, expect, it, vi } from 'vitest';
import { ConnectedController } from '../../../tests/connected-controller';

/** Another one is tried with `SOAK_SEED=… npx ng test`. */
const SEED = Number(process.env['SOAK_SEED'] ?? 1);
const MINUTES = 20;

const NUMBERS = [100, 101, 102, 103, 104, 105];
const TEXTS = [110, 111];
const CODES = [...NUMBERS, ...TEXTS];

let controller: ConnectedController;
afterEach(() => controller.stop());

/** The same numbers from 0 to 1 for the same seed. */
function randomNumbers(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}

interface Write {
  code: number;
  /** Grows with every write, so that an older value can be told from a newer one. */
  value: number;
  sendOnce: boolean;
  outcome?: 'saved' | 'failed';
}

it.each([
  ['the device bus', 1],
  ['the cloud bus', 2],
  ['the relay', 3],
])(
  `keeps its word over %s on a bad link (seed ${SEED})`,
  async (_, connectionType) => {
    const random = randomNumbers(SEED * 10 + connectionType);
    const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]!;
    const values = Object.fromEntries(CODES.map((code) => [code, NUMBERS.includes(code) ? 0 : '0']));
    controller = await ConnectedController.start(connectionType, { values });
    const { device, simulated, links } = controller;

    const troubles: (() => Partial<Faults>)[] = [
      () => ({}),
      () => ({ dropReplies: 1 + Math.floor(random() * 3) }),
      () => ({ split: { after: 1 + Math.floor(random() * 12), gap: random() * 100 } }),
      () => ({ truncate: 5 + Math.floor(random() * 30) }),
      () => ({ delay: random() * 1800 }),
      () => ({ refuse: new Set([pick(CODES)]) }),
      () => ({ mute: new Set([pick(CODES)]) }),
      () => ({ silent: true }),
      () => ({ foreignCloudId: 99 }),
      () => ({ refuseConnections: true }),
    ];
    const noTrouble = { silent: false, dropReplies: 0, refuse: new Set(), mute: new Set(), refuseConnections: false };
    const none = { split: undefined, truncate: undefined, delay: undefined, foreignCloudId: undefined };
    const setTrouble = (trouble: Partial<Faults>) => Object.assign(simulated.faults, noTrouble, none, trouble);

    const writes: Write[] = [];
    const wrongReads: string[] = [];
    const saved = () => writes.filter(({ outcome }) => outcome === 'saved');
    const newestSaved = (code: number) => saved().findLast((write) => write.code === code)?.value ?? 0;

    const act = () => {
      const code = pick(CODES);
      const isStringData = TEXTS.includes(code);
      if (random() < 0.5) {
        const write: Write = { code, value: writes.length + 1, sendOnce: random() < 0.1 };
        const value = isStringData ? `${write.value}` : write.value;
        writes.push(write);
        controller.write(code, value, { sendOnce: write.sendOnce }, (outcome) => (write.outcome = outcome));
      } else {
        const atLeast = newestSaved(code);
        device.EnqueueCodesForEnquiryAsync([{ code, isStringData }], pick([0, true, false])).subscribe(([answer]) => {
          const value = Number(isStringData ? answer!.stringData : answer!.data);
          if (answer!.code && !(value >= atLeast)) wrongReads.push(`${code} is ${value}, but ${atLeast} was saved`);
        });
      }
    };

    const end = Date.now() + MINUTES * 60000;
    while (Date.now() < end) {
      if (random() < 0.1) setTrouble(pick(troubles)());
      if (random() < 0.01) links.cut();
      act();
      await vi.advanceTimersByTimeAsync(random() * 600);
    }
    setTrouble({});
    await vi.advanceTimersByTimeAsync(80000);

    const taken = simulated.writes.map(({ code, value }) => `${code}=${Number(value)}`);
    const timesTaken = ({ code, value }: Write) => taken.filter((write) => write === `${code}=${value}`).length;
    expect(wrongReads).toEqual([]);
    expect(writes.filter(({ outcome }) => !outcome)).toEqual([]);
    expect(saved().filter((write) => !timesTaken(write))).toEqual([]);
    expect(saved().length).toBeGreaterThan(0.9 * writes.length);
    expect(writes.filter((write) => write.sendOnce && timesTaken(write) > 1)).toEqual([]);
    for (const code of CODES) {
      const values = simulated.writes.filter((write) => write.code === code).map(({ value }) => Number(value));
      expect(values).toEqual(values.toSorted((one, other) => one - other));
    }

    device.destroy();
    await vi.advanceTimersByTimeAsync(2000);
    expect([vi.getTimerCount(), links.count]).toEqual([0, 0]);
  },
  60000,
);
