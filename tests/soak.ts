import type { Activitystates } from '@core/link/activity-states';
import type { CodeDataPair, CodeEnquiry } from '@core/link/code-data-pair';
import { isDeviceBus } from '@core/link/connection-types';
import { NotSavedError, PerhapsTakenError } from '@core/link/errors';
import type { QuarvDevice } from '@core/model/quarv-device';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { DeviceOptions, Faults, SimulatedDevice } from '@simulator/device-types';
import { type BusDevice, busDevices } from '@simulator/features/bus-devices';
import type { Subscription } from 'rxjs';

/** Gives the same numbers for the same seed. */
export class Random {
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

/** One code, of the controller or of a device on its bus, that only one of the users writes. */
interface Place extends CodeEnquiry {
  readonly user: number;
}

interface Write {
  readonly place: Place;
  /** Grows with every write, so that an older value can be told from a newer one, and the place from its values. */
  readonly value: number;
  readonly kind: 'save' | 'start';
  outcome?: 'taken' | 'refused' | 'unknown' | 'taken back';
}

const USERS = [0, 1];
const BUS_DEVICES = [0, 1, 2];
const FIRST_BUS_CODE = 58000;
const keyOf = ({ code, busDevice }: CodeEnquiry) => `${code}/${busDevice}`;

const PLACES: readonly Place[] = USERS.flatMap((user) => {
  const first = 100 + 20 * user;
  return [
    ...[0, 1, 2, 3, 4].map((i) => ({ user, code: first + i })),
    ...[10, 11].map((i) => ({ user, code: first + i, isStringData: true })),
    ...BUS_DEVICES.flatMap((busDevice) => [
      { user, busDevice, code: FIRST_BUS_CODE + first },
      { user, busDevice, code: FIRST_BUS_CODE + first + 10, isStringData: true },
    ]),
  ];
});
const STARTS: readonly Place[] = USERS.map((user) => ({ user, code: 150 + user }));

/** A controller with three devices on its bus, for two users. */
export const SOAKED: DeviceOptions = {
  values: valuesOf([...PLACES, ...STARTS].filter(({ busDevice }) => busDevice === undefined)),
  features: [
    busDevices(
      BUS_DEVICES.map((index): BusDevice => {
        const codes = valuesOf(PLACES.filter(({ busDevice }) => busDevice === index));
        const standardCodes = Object.fromEntries(
          Object.entries(codes).map(([code, value]) => [Number(code) - FIRST_BUS_CODE, value]),
        );
        return { serialNumber: 12118001 + index, address: index, type: 17, firmwareVersion: 105, standardCodes };
      }),
    ),
  ],
};

function valuesOf(places: readonly Place[]): Record<number, string | number> {
  return Object.fromEntries(places.map(({ code, isStringData }) => [code, isStringData ? '0' : 0]));
}

const NO_TROUBLE: Partial<Faults> = {
  silent: false,
  dropRequests: 0,
  dropReplies: 0,
  refuse: new Set<number>(),
  mute: new Set<number>(),
  refuseConnections: false,
  split: undefined,
  truncate: undefined,
  delay: undefined,
};

/**
 * People who read, follow and change the settings of one controller over a bad link, and what they were told. Each uses the
 * device object of his own phone, or both the same.
 */
export class Soak {
  private readonly writes: Write[] = [];
  private readonly wrong: string[] = [];
  /** What each user sees of each place. */
  private readonly shown = USERS.map(() => new Map<string, number>());
  private readonly following: Subscription[];

  constructor(
    private readonly simulated: SimulatedDevice,
    private readonly phones: readonly QuarvDevice[],
    private readonly random: Random,
  ) {
    this.following = USERS.map((user) => this.follow(user, this.phoneOf(user).activityStates));
  }

  get saved(): number {
    return this.writes.filter(({ kind, outcome }) => kind === 'save' && outcome === 'taken').length;
  }

  get count(): number {
    return this.writes.length;
  }

  /** Somebody does something. */
  act(): void {
    const user = this.random.pick(USERS);
    const chance = this.random.next();
    const own = PLACES.filter((place) => place.user === user);
    if (chance < 0.05) this.write(this.phoneOf(user), STARTS[user]!, 'start');
    else if (chance < 0.5) this.write(this.phoneOf(user), this.random.pick(own), 'save');
    else this.read(user, this.random.pick(PLACES));
  }

  /** From now on other things go wrong, several at once. */
  trouble(): void {
    const { random } = this;
    const codes = PLACES.map(({ code }) => code);
    const troubles: (() => Partial<Faults>)[] = [
      () => ({ dropReplies: 1 + Math.floor(3 * random.next()) }),
      () => ({ truncate: 5 + Math.floor(30 * random.next()) }),
      () => ({ delay: 1800 * random.next() }),
      () => ({ refuse: new Set([random.pick(codes)]) }),
      () => ({ mute: new Set([random.pick(codes)]) }),
      () => ({ silent: true }),
      () => ({ refuseConnections: true }),
    ];
    // No link loses a message and not the next one. With one phone even that does no harm.
    if (this.phones.length === 1) troubles.push(() => ({ dropRequests: 1 + Math.floor(3 * random.next()) }));
    // The cloud bus comes over WebSockets, which keep their messages together.
    if (isDeviceBus(this.phones[0]!.socket.getConnectionType())) {
      troubles.push(() => ({ split: { after: 1 + Math.floor(12 * random.next()), gap: 100 * random.next() } }));
    }
    this.recover();
    for (let count = Math.floor(4 * random.next()); count > 0; count--) {
      Object.assign(this.simulated.faults, random.pick(troubles)());
    }
  }

  recover(): void {
    Object.assign(this.simulated.faults, NO_TROUBLE);
  }

  /** What has gone wrong, told some time after the last trouble. */
  verdict(): string[] {
    this.following.forEach((following) => following.unsubscribe());
    const taken = this.taken();
    const wrong = [...this.wrong];
    for (const { place, value, kind, outcome } of this.writes) {
      const times = taken.filter((one) => one.key === keyOf(place) && one.value === value).length;
      const told = `${kind} of ${value} in ${keyOf(place)}`;
      if (!outcome) wrong.push(`${told} has not ended`);
      if (outcome === 'taken' && !times) wrong.push(`${told} was confirmed and not taken`);
      if (kind === 'start' && (times > 1 || (times && outcome === 'refused')))
        wrong.push(`${told} ran, but ${outcome}`);
    }
    for (const place of [...PLACES, ...STARTS]) {
      const values = taken.filter(({ key }) => key === keyOf(place)).map(({ value }) => value);
      const own = new Set(this.writes.filter((write) => write.place === place).map(({ value }) => value));
      const old = values.filter((value, i) => value < (values[i - 1] ?? 0));
      if (old.length) wrong.push(`${old} came back in ${keyOf(place)}`);
      const foreign = values.filter((value) => !own.has(value));
      if (foreign.length) wrong.push(`${foreign} went to the wrong place, ${keyOf(place)}`);
      const now = values.at(-1) ?? 0;
      USERS.forEach((user) => {
        const seen = this.shown[user]!.get(keyOf(place)) ?? now;
        if (seen !== now) wrong.push(`user ${user} sees ${seen} in ${keyOf(place)}, where ${now} is`);
      });
    }
    return wrong;
  }

  /** What the device has taken, in order, each with the device on the bus that was selected then. */
  private taken(): { key: string; value: number }[] {
    const selection = codeOfParameter(this.phones[0]!.family, 'MXB_CURRENTDEVICEINDEX');
    let selected = 0;
    return this.simulated.writes.flatMap(({ code, value }) => {
      if (code === selection) selected = Number(value);
      return { key: keyOf({ code, busDevice: code < FIRST_BUS_CODE ? undefined : selected }), value: Number(value) };
    });
  }

  private phoneOf(user: number): QuarvDevice {
    return this.phones[user % this.phones.length]!;
  }

  private follow(user: number, live: Activitystates): Subscription {
    const followed = PLACES.filter((place) => !place.isStringData && place.user !== user);
    return live
      .registerCodes(() => followed, 1500)
      .subscribe((value) => {
        if (!value.isSilent) this.shown[user]!.set(keyOf(value), Number(value.data));
      });
  }

  private write(phone: QuarvDevice, place: Place, kind: Write['kind']): void {
    const write: Write = { place, value: this.writes.length + 1, kind };
    this.writes.push(write);
    const { code, busDevice } = place;
    const content = place.isStringData ? { stringData: `${write.value}` } : { data: write.value };
    const task =
      kind === 'save' ? phone.save([{ code, busDevice, ...content }]) : phone.command(code, write.value, 'start');
    const written = task.subscribe({
      next: () => (write.outcome = 'taken'),
      error: (error) => (write.outcome = error instanceof NotSavedError ? 'refused' : unknown(error)),
    });
    if (this.random.next() > 0.05) return;
    setTimeout(() => {
      write.outcome ??= 'taken back';
      written.unsubscribe();
    }, 1000 * this.random.next());
  }

  private read(user: number, place: Place): void {
    const { user: owner, ...code } = place;
    const isOwn = owner === user || this.phones.length === 1;
    const saved = this.writes.findLast((write) => write.place === place && write.outcome === 'taken');
    const maxAge = isOwn ? this.random.pick([0, 500, 900_000]) : 0;
    const check = ([answer]: CodeDataPair[]) => {
      if (answer?.code === undefined) return;
      const value = Number(place.isStringData ? answer.stringData : answer.data);
      const isKnown = !value || this.writes[value - 1]?.place === place;
      if (!isKnown || value < (saved?.value ?? 0)) {
        this.wrong.push(`user ${user} read ${value} in ${keyOf(place)}, where ${saved?.value} was saved`);
      }
    };
    this.phoneOf(user)
      .enqueueCodesForEnquiryAsync([code], maxAge)
      .subscribe({ next: check, error: () => undefined });
  }
}

const unknown = (error: unknown): 'unknown' => {
  if (error instanceof PerhapsTakenError || (error instanceof Error && error.name === 'TimeoutError')) return 'unknown';
  throw error;
};
