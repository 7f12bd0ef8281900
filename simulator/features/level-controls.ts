import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { isLargeController } from '@core/model/family';
import type { DeviceState, Feature, Parameter } from '../device-types';

enum Mode {
  Disabled,
  TopOff,
  MinMax,
  WaterChange,
  Leakage,
  WaterChangeAndTopOff,
  TopOffWithTwoSensors,
  ReturnPump,
}
const CHANGING_WATER = [Mode.WaterChange, Mode.WaterChangeAndTopOff];
const TOPPING_OFF = [Mode.TopOff, Mode.MinMax, Mode.WaterChangeAndTopOff, Mode.TopOffWithTwoSensors];

/** What the device tells of a control and of an input, bit by bit. */
const [DRAINS, FILLS, ALARM] = [32, 64, 128] as const;
const [WET_FOR_LONG, WET_BEFORE, WET] = [32, 64, 128] as const;
/** The steps of a water change, with the output that is on meanwhile. */
const [DRAINING, FILLING] = [(1 << 1) | DRAINS, (2 << 1) | FILLS] as const;
const STEP_DURATION = 10_000;

interface Control {
  props: number;
  sources: number;
  /** Seconds. */
  longest?: number;
  name?: string;
}

/** Each mode but the plain minimum. Small devices have fewer timers and inputs. */
const CONTROLS: readonly Control[] = [
  { props: 8193, sources: 0, name: 'Top-off' },
  { props: 24588, sources: 33, longest: 600 },
  { props: 45324, sources: 67, longest: 600 },
  { props: 32768, sources: 5, name: 'Cabinet floor' },
  { props: 57344, sources: 6 },
  { props: 49152, sources: 135 },
  { props: 16384, sources: 152 },
];
const ON_SMALL_DEVICES: readonly Control[] = [
  CONTROLS[0]!,
  { props: 24580, sources: 33, longest: 600 },
  { props: 45060, sources: 50, longest: 600 },
];
const LEAK_SENSOR = 5;
/** Where the names of the controls begin among the descriptions. */
const FIRST_NAME = 128;

/** Level switches, and controls that top off the tank by them, change its water and notice leaks. */
export const levelControls: Feature = (device) => {
  const inputs = Array.from(
    { length: device.count('LEVELSENSORINPUT1_PROPS') },
    (_, index) => new Input(device, index),
  );
  const count = device.count('LEVELSENSORCONTROL1_PROPS');
  const given = isLargeController(device) ? CONTROLS : ON_SMALL_DEVICES;
  const controls = Array.from(
    { length: count },
    (_, index) => new LevelControl(device, given[index] ?? { props: 0, sources: 0 }, index, inputs),
  );
  if (!count) return;
  device.set(device.code('GETLEVELSENSORCONTROLCOUNT'), count);
  device.set(device.code('GETLEVELSENSORINPUTCOUNT'), inputs.length);
  device.shared.onCommand(DEFS.SF_WATERCHANGE, (start, index) => controls[index]?.changeWater(start === 1));
  device.everySecond(() => [...inputs, ...controls].forEach((one) => one.tick()));
};

/** Whether an output of a level control is on, by the function of the channel that follows it. */
export function isLevelOutputOn(device: DeviceState, spf: number, control: number): boolean {
  const state = Number(device.get(device.code('LEVELSENSORCONTROL1_ACTSTATE', control)));
  const [fills, isChanging] = [(state & FILLS) > 0, (state & 30) > 0];
  switch (spf) {
    case DEFS.SPF_WATERFILL:
      return fills;
    case DEFS.SPF_WATERFILLAWCONLY:
      return fills && isChanging;
    case DEFS.SPF_WATERFILLATOONLY:
      return fills && !isChanging;
    case DEFS.SPF_WATERDRAIN:
      return (state & DRAINS) > 0;
    default:
      return isChanging;
  }
}

class Input {
  private seconds = 0;
  private wasWet: boolean;
  /** For how many seconds it is as it is. */
  private steady = 60;
  private wasWetForLong: boolean;
  /** Whoever writes a state holds it. */
  private held?: number;

  constructor(
    private readonly device: DeviceState,
    private readonly index: number,
  ) {
    this.wasWet = this.wasWetForLong = this.isInWater();
    device.set(this.code('LEVELSENSORINPUT1_PROPS'), 1);
    device.define(this.code('LEVELSENSORINPUT1_ACTSTATE'), this.state, (written) => (this.held = Number(written)));
  }

  isWet(): boolean {
    return (this.state() & WET) > 0;
  }

  tick(): void {
    this.seconds++;
    const isWet = this.isInWater();
    this.steady = isWet === this.wasWet ? this.steady + 1 : 0;
    this.wasWet = isWet;
    if (this.steady >= (this.props() & 63)) this.wasWetForLong = isWet;
  }

  private readonly state = (): number => {
    if (this.held !== undefined) return this.held;
    const word =
      (this.isInWater() ? WET : 0) | (this.wasWet ? WET_BEFORE : 0) | (this.wasWetForLong ? WET_FOR_LONG : 0);
    const isInverted = this.props() > 127;
    return isInverted ? word ^ (WET | WET_BEFORE | WET_FOR_LONG) : word;
  };

  /** The water falls below the first one for a while every minute, so that something moves. */
  private isInWater(): boolean {
    return this.index !== LEAK_SENSOR && !(this.index === 0 && this.seconds % 60 >= 45);
  }

  private props(): number {
    return Number(this.device.get(this.code('LEVELSENSORINPUT1_PROPS')));
  }

  private code(parameter: Parameter): number {
    return this.device.code(parameter, this.index);
  }
}

class LevelControl {
  /** When the water change has begun. */
  private changingSince?: number;
  /** For how many seconds it tops off. */
  private toppingOff = 0;
  private isInAlarm = false;
  /** Whoever writes another state than 0 holds it. */
  private held = 0;

  constructor(
    private readonly device: DeviceState,
    { props, sources, longest = 60, name = '' }: Control,
    private readonly index: number,
    private readonly inputs: readonly Input[],
  ) {
    device.set(this.code('LEVELSENSORCONTROL1_PROPS'), props);
    device.set(this.code('LEVELSENSORCONTROL1_SOURCES'), sources);
    device.set(this.code('LEVELSENSORCONTROL1_MAXDURATION'), longest);
    device.set(this.nameCode(), name);
    device.define(this.code('LEVELSENSORCONTROL1_ACTSTATE'), this.state, (written) => {
      this.held = Number(written);
      if (!this.held) this.endAlarm();
    });
    device.shared.raise('LEVELCONTROLARMMASK', index, () => (this.state() & ALARM) > 0);
  }

  changeWater(start: boolean): void {
    this.changingSince = start && CHANGING_WATER.includes(this.mode()) ? Date.now() : undefined;
  }

  tick(): void {
    const mode = this.mode();
    if (!CHANGING_WATER.includes(mode)) this.changingSince = undefined;
    const isWet = this.inputs[this.value('LEVELSENSORCONTROL1_SOURCES') & 15]?.isWet();
    const mayTopOff = TOPPING_OFF.includes(mode) && !this.step() && !this.isInAlarm;
    this.toppingOff = mayTopOff && !isWet ? this.toppingOff + 1 : 0;
    const isTooLong = this.toppingOff > this.value('LEVELSENSORCONTROL1_MAXDURATION');
    const isLeaking = mode === Mode.Leakage && isWet;
    if (isTooLong || isLeaking) this.isInAlarm = true;
    else if (this.value('LEVELSENSORCONTROL1_PROPS') & 1 && (isWet || mode === Mode.Leakage)) this.endAlarm();
  }

  private readonly state = (): number => {
    if (this.held) return this.held;
    return this.isInAlarm ? ALARM : this.step() || (this.toppingOff ? FILLS : 0);
  };

  private step(): number {
    if (!CHANGING_WATER.includes(this.mode()) || this.changingSince === undefined) return 0;
    return [DRAINING, FILLING][Math.floor((Date.now() - this.changingSince) / STEP_DURATION)] ?? 0;
  }

  private endAlarm(): void {
    this.isInAlarm = false;
    this.toppingOff = 0;
  }

  private mode(): Mode {
    return this.value('LEVELSENSORCONTROL1_PROPS') >> 13;
  }

  private value(parameter: Parameter): number {
    return Number(this.device.get(this.code(parameter)));
  }

  private code(parameter: Parameter): number {
    return this.device.code(parameter, this.index);
  }

  /** In the list of all names, or beside the control where there is none. */
  private nameCode(): number {
    const first = this.device.code('DESCRIPTIONS_START');
    if (first >= 0) return first + FIRST_NAME + this.index;
    return Math.max(this.code('LEVELSENSORCONTROL1_DESCRIPTION_01'), this.code('LEVELSENSORCONTROLDESCRIPTION1_01'));
  }
}
