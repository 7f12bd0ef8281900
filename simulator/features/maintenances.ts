/*
 * Simulates maintenances that override sockets and luminaire channels for a limited time. The
 * feature creates one object for each preset and keeps them per device; commands and power cuts
 * then move their start and end, and whether one runs follows from the clock alone. The exported
 * lookups go through the running ones, latest start first, and return undefined when none claims
 * the output. Settings are read from the device when they are needed, so values written later
 * count.
 */
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { isLuminaire } from '@core/model/family';
import type { DeviceState, Feature, Parameter, Value } from '../device-types';

const MINUTE = 60_000;
const FIRST_NAME = 144;
const LEFT_ALONE = 255;

type Settings = Partial<Record<Parameter, Value>>;

/**
 * Colours without a percentage get 255, so lights(30) is 30 followed by 19 times 255. Callers cut
 * it to the length of their parameter.
 */
const lights = (...percents: number[]): Uint8Array =>
  new Uint8Array(Array.from({ length: 20 }, (_, i) => percents[i] ?? LEFT_ALONE));

/**
 * The position here is the index of the maintenance. In the first, 0b1010 selects sockets 1 and 3,
 * counted from 0, and 0b1000 holds 3 on and 1 off.
 */
const MAINTENANCES: { name: string; settings: Settings }[] = [
  {
    name: 'Water change',
    settings: {
      MAINTENANCE1_TIMEOUT: 30,
      MAINTENANCE1_SPSELMASK_1_16: 0b1010,
      MAINTENANCE1_SPSTATEMASK_1_16: 0b1000,
      MAINTENANCE1_ONETOTENSELMASK_1_16: 1,
      MAINTENANCE1_ONETOTENPERCENT_1_2: 0x32ff,
    },
  },
  {
    name: 'Cleaning',
    settings: {
      MAINTENANCE1_TIMEOUT: 15,
      MAINTENANCE1_LIRRALBBRIGHTNESS0TO15: lights(30).slice(0, 16),
      MAINTENANCE1_LIRRALBBRIGHTNESS: lights(30).slice(0, 10),
      MAINTENANCE_LIRRALBBRIGHTNESS0: lights(30).slice(0, 18),
    },
  },
  {
    name: '',
    settings: { MAINTENANCE1_TIMEOUT: 10, MAINTENANCE1_POWERCUTPROPS: 0x2001, MAINTENANCE1_POWERCUTTIMEOUT: 20 },
  },
  { name: '', settings: {} },
];

/** Lightbars that no maintenance changes. */
const NO_LIGHTS: Settings = {
  MAINTENANCE1_LIRRALBBRIGHTNESS0TO15: lights().slice(0, 16),
  MAINTENANCE1_LIRRALBBRIGHTNESS16TO19: lights().slice(0, 4),
  MAINTENANCE1_LIRRALBBRIGHTNESS: lights().slice(0, 10),
  MAINTENANCE_LIRRALBBRIGHTNESS0: lights().slice(0, 18),
  MAINTENANCE1_LIRRALBMXBBRIGHTNESS: lights().slice(0, 10),
  MAINTENANCE1_LIRRALBMXBBRIGHTNESS_724: lights(),
};

/**
 * The weak keys let a device that is no longer used go together with its maintenances.
 */
const running = new WeakMap<DeviceState, readonly Maintenance[]>();

/** Those that run now: of two for the same output the later start wins. */
const active = (device: DeviceState): Maintenance[] =>
  (running.get(device) ?? []).filter((one) => one.isActive()).sort((one, other) => other.start - one.start);

/** Whether a maintenance holds a socket on or off; nothing while none does. */
export function socketInMaintenance(device: DeviceState, socket: number): boolean | undefined {
  // Each word covers 16 sockets, so socket 18 is bit 2 of the second word.
  const bit = (parameter: Parameter, { index }: Maintenance) =>
    (Number(device.get(device.code(parameter, index) + Math.floor(socket / 16))) >> (socket % 16)) & 1;
  // The latest one that selects the socket decides alone, even if it holds it off.
  const holder = active(device).find((one) => bit('MAINTENANCE1_SPSELMASK_1_16', one));
  return holder && bit('MAINTENANCE1_SPSTATEMASK_1_16', holder) === 1;
}

/** The percent to which a maintenance sets the channel of a luminaire. */
export function lightInMaintenance(device: DeviceState, channel: number): number | undefined {
  if (!isLuminaire(device)) return undefined;
  const percents = active(device).map(({ index }) => {
    const code = index < 2 ? 'ILLUMINATION1_MAINTENANCE12' : 'ILLUMINATION1_MAINTENANCE34';
    // Two maintenances share a word, the even index in the low byte: 0xff14 means 20 percent for
    // the first and 255 for the second.
    return (Number(device.get(device.code(code, channel))) >> (8 * (index % 2))) & 255;
  });
  // Anything above 100 leaves the channel to a maintenance that started earlier.
  return percents.find((percent) => percent <= 100);
}

/** Maintenances run by a command for their time, or for as long as the power is cut. */
export const maintenances: Feature = (device) => {
  if (device.code('MAINTENANCE1_TIMEOUT') < 0) return;
  const all = MAINTENANCES.map((one, index) => new Maintenance(device, index, one));
  running.set(device, all);
  device.set(device.code('GETMAINTENANCECOUNT'), all.length);
  // One bit for each running maintenance: the first and third together read 5.
  device.define(device.code('MAINTENANCE_ACTIVITYSTATE'), () =>
    all.reduce((word, one) => (one.isActive() ? word | (1 << one.index) : word), 0),
  );
  // An index without a maintenance is ignored, and any value but 1 stops the one addressed.
  device.shared.onCommand(DEFS.SF_MAINTENANCE, (on, index) => all[index]?.run(on === 1));
  if (isLuminaire(device)) dim(device);

  const isLineCut = () => Number(device.get(device.code('LINEMON_ISPOWERCUT')) ?? 0) > 0;
  let wasCut = false;
  device.everySecond(() => {
    const isCut = isLineCut();
    // Only a change may be passed on. Otherwise the end after a cut would be pushed back every
    // second and never be reached.
    if (isCut !== wasCut) all.forEach((one) => one.followPower(isCut));
    wasCut = isCut;
  });
};

/** The first maintenance of a luminaire dims its first channel. */
function dim(device: DeviceState): void {
  for (let channel = 0; channel < device.count('ILLUMINATION1_ACTPERCENT'); channel++) {
    device.set(device.code('ILLUMINATION1_MAINTENANCE12', channel), channel ? 0xffff : 0xff14);
    device.set(device.code('ILLUMINATION1_MAINTENANCE34', channel), 0xffff);
  }
}

class Maintenance {
  start = 0;
  private end = 0;

  constructor(
    private readonly device: DeviceState,
    readonly index: number,
    { name, settings }: (typeof MAINTENANCES)[number],
  ) {
    // The preset comes last, so it overrides the lightbar values that change nothing.
    for (const [parameter, value] of Object.entries({ ...NO_LIGHTS, ...settings })) {
      const code = this.code(parameter as Parameter);
      if (code >= 0) device.set(code, value);
    }
    const firstName = isLuminaire(device) ? -1 : device.code('DESCRIPTIONS_START');
    if (firstName >= 0) device.set(firstName + FIRST_NAME + index, name);

    // A test can shorten it.
    const shorten = (minutes: Value) => (this.end = Date.now() + Number(minutes) * MINUTE);
    const left = this.code(isLuminaire(device) ? 'MAINTENANCE1_REMAININGTIME' : 'MAINTENANCE_REMAININGTIME');
    // Writing moves the end but not the start, so the rank among running maintenances stays.
    // Writing 0 ends it at once.
    device.define(left, () => this.minutesLeft(), shorten);
    if (!isLuminaire(device)) device.define(this.code('MAINTENANCE_ISACTIVE'), () => Number(this.isActive()));
  }

  isActive(): boolean {
    return Date.now() < this.end;
  }

  run(on: boolean): void {
    const minutes = this.setting('MAINTENANCE1_TIMEOUT');
    this.start = Date.now();
    // A timeout of 0 gives no end, so it runs until something else sets one.
    this.end = on ? (minutes ? this.start + minutes * MINUTE : Infinity) : 0;
  }

  /**
   * Bit 0 of the properties makes a maintenance follow the power, and the bits from 12 on choose
   * what comes after the cut: 0 ends it, 1 lets it go on without end, 2 runs it for the timeout.
   * With 0x2001 and 20 it lasts through the cut and 20 minutes more.
   */
  followPower(isCut: boolean): void {
    const props = this.setting('MAINTENANCE1_POWERCUTPROPS');
    if (!(props & 1)) return;
    const afterwards = [0, Infinity, Date.now() + this.setting('MAINTENANCE1_POWERCUTTIMEOUT') * MINUTE];
    this.start = Date.now();
    this.end = isCut ? Infinity : (afterwards[props >> 12] ?? 0);
  }

  /** Whole ones, so that the last minute reads 0. */
  private minutesLeft(): number {
    // One without an end reads 0 too, so 0 does not tell that it is over.
    return this.isActive() && this.end < Infinity ? Math.floor((this.end - Date.now()) / MINUTE) : 0;
  }

  private setting(parameter: Parameter): number {
    return Number(this.device.get(this.code(parameter)) ?? 0);
  }

  private code(parameter: Parameter): number {
    return this.device.code(parameter, this.index);
  }
}
