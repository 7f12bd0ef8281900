import type { DeviceState } from './device-types';
import { isTimerOn } from './features/timers';

/** What one of the two analysers does in its own way. */
export interface AnalyserKind {
  readonly prefix: 'KHW' | 'IONW';
  /** The `SF_` command that starts its actions. */
  readonly command: number;
  /** Its bits in the mask of the device's alarms. */
  readonly alarms: { readonly range: number; readonly leakage: number };
  /** How long it drives its outputs once they are written, in milliseconds. */
  readonly outputTime: number;
  /** Milliseconds that an action takes; 0 for one that is over at once. */
  duration(action: number): number;
  /** The error with which an action ends before it has begun. */
  refusal?(action: number): number;
  /** What comes of an action. True where the analyser has to do it once more. */
  done(action: number): boolean | void;
  /** The bits of its state that tell which values have left their limits. */
  rangeAlarms(): number;
  /** Other bits of its state. */
  moreState?(): number;
  /** What it tells of the running action, where that is more than its number. */
  action?(action: number, remaining: number): number;
}

const [STOP, MEASURE] = [0, 1];
const NOT_IDLE = 1;
const LEAKAGE = 128;
/** All that can be driven by hand. */
const OUTPUTS = 3;
const [ENABLED, BY_TIMER] = [1, 32];
const DAY = 24 * 60;

/**
 * An analyser on the device's bus: one action at a time, measurements by plan, alarms, and outputs that rest when nobody drives
 * them. Tests write an error to its code, the end of an action to that of the action, and more than outputs to the state: its leak.
 */
export class Analyser {
  private readonly starts: Record<number, number> = {};

  private action = 0;
  private ends = 0;
  private error = 0;
  private leakage = 0;
  private outputs = 0;
  /** When they come to rest. */
  private driveEnds = 0;
  private readonly driven: Record<number, number> = { 1: 0, 2: 0 };
  private drivenUntil = 0;
  private minute = -1;
  private wasTimerOn = false;

  constructor(
    private readonly device: DeviceState,
    private readonly kind: AnalyserKind,
  ) {
    const { prefix, command, alarms } = kind;
    device.define(
      device.code(`${prefix}_CURRENTACTION`),
      () => {
        this.settle();
        return kind.action?.(this.action, Math.max(0, this.ends - Date.now())) ?? this.action;
      },
      () => (this.ends = 0),
    );
    device.define(
      device.code(`${prefix}_LASTERROR`),
      () => this.error,
      (error) => (this.error = Number(error)),
    );
    device.define(device.code(prefix === 'KHW' ? 'KHW_ACTSTATE' : 'IONW_STATE'), this.state, (word) =>
      this.write(Number(word)),
    );
    device.shared.onCommand(command, (action) => this.start(action));
    device.shared.raise('MISCALARMMASK', alarms.leakage, () => (this.state() & LEAKAGE) > 0);
    device.shared.raise('MISCALARMMASK', alarms.range, () => kind.rangeAlarms() !== 0);
    device.everySecond(() => this.tick());
  }

  /** For tests: how often each action was begun, and for how many milliseconds each output has run, by its bit. */
  report(): { starts: Record<number, number>; driven: Record<number, number> } {
    this.countDriven();
    return { starts: this.starts, driven: this.driven };
  }

  /** Ends an action whose time is over. */
  private settle(): void {
    if (!this.action || Date.now() < this.ends) return;
    const { action } = this;
    this.action = 0;
    if (this.kind.done(action)) this.begin(action);
  }

  private begin(action: number): void {
    this.action = action;
    this.ends = Date.now() + this.kind.duration(action);
  }

  private start(action: number): void {
    this.starts[action] = (this.starts[action] ?? 0) + 1;
    this.settle();
    if (action === STOP) return void (this.action = 0);
    this.error = this.action ? NOT_IDLE : (this.kind.refusal?.(action) ?? 0);
    if (this.error) return;
    this.begin(action);
    this.settle();
  }

  private readonly state = (): number => {
    this.settle();
    const outputs = Date.now() < this.driveEnds ? this.outputs : 0;
    return outputs | this.leakage | this.kind.rangeAlarms() | (this.kind.moreState?.() ?? 0);
  };

  private write(word: number): void {
    if (word & ~OUTPUTS) return void (this.leakage = word & LEAKAGE);
    this.countDriven();
    this.outputs = word;
    this.drivenUntil = Date.now();
    this.driveEnds = Date.now() + this.kind.outputTime;
  }

  private countDriven(): void {
    const until = Math.min(Date.now(), this.driveEnds);
    for (const bit of [1, 2]) if (this.outputs & bit) this.driven[bit]! += until - this.drivenUntil;
    this.drivenUntil = until;
  }

  private tick(): void {
    this.settle();
    const now = this.value('TIME');
    const isNext = now !== this.minute;
    this.minute = now;
    const props = this.value(`${this.kind.prefix}_PROPS`);
    const planned = this.value(`${this.kind.prefix}_MEASUREMENTSPERDAY`);
    const isTimerOnNow = (props & BY_TIMER) > 0 && isTimerOn(this.device, planned);
    const isDue = props & BY_TIMER ? isTimerOnNow && !this.wasTimerOn : isNext && this.isPlanned(planned, now);
    this.wasTimerOn = isTimerOnNow;
    if (props & ENABLED && isDue && !this.action) this.start(MEASURE);
  }

  /** So many times a day, one of them at the given time. */
  private isPlanned(count: number, now: number): boolean {
    const first = this.value(`${this.kind.prefix}_SYNCTIME`);
    return Array.from({ length: count }, (_, i) => (first + Math.floor((i * DAY) / count)) % DAY).includes(now);
  }

  private value(parameter: Parameters<DeviceState['code']>[0]): number {
    return Number(this.device.get(this.device.code(parameter)));
  }
}
