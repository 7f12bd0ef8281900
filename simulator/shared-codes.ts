import { PRODUCT_IDS } from '@core/model/product-ids';
import type { DeviceState, Parameter } from './device-types';

type Command = (p1: number, p2: number, p3: number) => void;

interface Mode {
  readonly mode: number;
  readonly duration: number;
  ended(): void;
}

/** The codes that features of a device have in common: each takes its part of them. */
export class SharedCodes {
  private readonly commands = new Map<number, Command>();
  private readonly alarms = new Map<Parameter, [bit: number, isRaised: () => boolean][]>();
  private readonly modes: Mode[] = [];
  private mode: number = PRODUCT_IDS.OPMODE_NORMAL;
  private modeEnds = Infinity;

  constructor(private readonly device: DeviceState) {}

  /** Runs when the device gets one of the `SF_` commands. */
  onCommand(command: number, run: Command): void {
    if (this.commands.has(command)) throw new Error(`Two features take the command ${command}.`);
    if (!this.commands.size) this.define('INVOKESPECIALFUNCTION', () => 0, this.invoke);
    this.commands.set(command, run);
  }

  /** Raises an alarm by a bit of a mask. */
  raise(mask: Parameter, bit: number, isRaised: () => boolean): void {
    const alarms = this.alarms.get(mask) ?? [];
    const word = () => alarms.reduce((word, [bit, isRaised]) => (isRaised() ? word | (1 << bit) : word), 0) >>> 0;
    if (!alarms.length) this.define(mask, word);
    this.alarms.set(mask, alarms);
    alarms.push([bit, isRaised]);
  }

  /**
   * Tells whether the device is in one of the `OPMODE_` modes. It leaves it when it hasn't been told again for so many
   * milliseconds.
   */
  onMode(mode: number, duration: number, ended: () => void): () => boolean {
    if (!this.modes.length) this.define('OPMODE', this.currentMode, this.enter);
    this.modes.push({ mode, duration, ended });
    return () => this.currentMode() === mode;
  }

  private define(parameter: Parameter, read: () => number, write?: (word: number) => void): void {
    this.device.define(this.device.code(parameter), read, write && ((value) => write(Number(value))));
  }

  private readonly invoke = (word: number): void => {
    const [command = 0, p1 = 0, p2 = 0, p3 = 0] = [0, 8, 16, 24].map((place) => (word >>> place) & 255);
    this.commands.get(command)?.(p1, p2, p3);
  };

  private readonly currentMode = (): number => {
    if (Date.now() >= this.modeEnds) this.enter(PRODUCT_IDS.OPMODE_NORMAL);
    return this.mode;
  };

  private readonly enter = (mode: number): void => {
    const before = this.mode;
    const isRenewed = mode === before && Date.now() < this.modeEnds;
    this.mode = mode;
    this.modeEnds = Date.now() + (this.modes.find((one) => one.mode === mode)?.duration ?? Infinity);
    if (!isRenewed) this.modes.filter((one) => one.mode === before).forEach((one) => one.ended());
  };
}
