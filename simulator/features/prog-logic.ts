/*
 * Evaluates logic functions once a second, each combining two inputs into one state that others
 * can ask for. The settings are stored in the device and read again each time, so changes take
 * effect with the next second. An input can be another function: they run in the order of their
 * indexes, so a function sees the new state of those before it and the previous state of itself
 * and those after it.
 */
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import type { DeviceState, Feature, Parameter } from '../device-types';
import { isSensorControlOn } from './sensors';
import { isTimerOn } from './timers';

const ALWAYS_OFF = DEFS.SPF_NOTUSED << 11;

/** Both inputs, the function with its inversions, and the time in seconds. */
const LOGIC: Record<number, [input1: number, input2: number, operation: number, time: number]> = {
  // Timer 1, but not while the heater of sensor 1 runs.
  0: [2048, 6144, 1, 0],
  // 60 s after timer 2.
  1: [2112, ALWAYS_OFF, DEFS.PLF_DELAYEDON << 2, 60],
};

const functionsOf = new WeakMap<DeviceState, readonly LogicFunction[]>();

/** Functions that combine timers, sensors and each other into something that sockets can follow. */
export const progLogic: Feature = (device) => {
  const count = device.count('PROGLOGIC1_INPUT1');
  if (!count) return;
  device.set(device.code('GETPROGLOGICCOUNT'), count);
  const functions = Array.from({ length: count }, (_, index) => new LogicFunction(device, index));
  functionsOf.set(device, functions);
  device.everySecond(() => functions.forEach((one) => one.runOneSecond()));
};

/**
 * A device without logic functions, or an unknown index, counts as off.
 */
export const isLogicOn = (device: DeviceState, index: number): boolean =>
  functionsOf.get(device)?.[index]?.isOn ?? false;

class LogicFunction {
  isOn = false;
  /**
   * An input that is on from the beginning therefore counts as just switched on in the first
   * second.
   */
  private wasOn = false;
  /** For so many seconds the first input is as it is. */
  private steady = Infinity;
  private readonly controls: (boolean | undefined)[] = [];

  constructor(
    private readonly device: DeviceState,
    private readonly index: number,
  ) {
    const [input1, input2, operation, time] = LOGIC[index] ?? [ALWAYS_OFF, ALWAYS_OFF, 0, 0];
    device.set(this.code('PROGLOGIC1_INPUT1'), input1);
    device.set(this.code('PROGLOGIC1_INPUT2'), input2);
    device.set(this.code('PROGLOGIC1_FUNCTION'), operation);
    device.set(this.code('PROGLOGIC1_TIME'), time);
  }

  runOneSecond(): void {
    const operation = this.value('PROGLOGIC1_FUNCTION');
    // Bit 1 of the setting inverts the first input and bit 0 the second; the operation starts at
    // bit 2.
    const first = this.isInputOn(0) !== (operation & 2) > 0;
    const second = this.isInputOn(1) !== (operation & 1) > 0;
    // This is 0 in the second of a change. Starting from Infinity keeps a delayed off from being
    // on before the input ever was.
    this.steady = first === this.wasOn ? this.steady + 1 : 0;
    this.wasOn = first;
    this.isOn = this.combine(operation >> 2, first, second);
  }

  private combine(operation: number, first: boolean, second: boolean): boolean {
    const time = this.value('PROGLOGIC1_TIME');
    switch (operation) {
      case DEFS.PLF_AND:
        return first && second;
      case DEFS.PLF_OR:
        return first || second;
      case DEFS.PLF_NAND:
        return !(first && second);
      case DEFS.PLF_NOR:
        return !(first || second);
      case DEFS.PLF_NOT:
        return !first;
      case DEFS.PLF_EQUAL:
        return first === second;
      case DEFS.PLF_UNEQUAL:
      case DEFS.PLF_XOR:
        return first !== second;
      case DEFS.PLF_PULSE:
        return first && this.steady < time;
      case DEFS.PLF_DELAYEDON:
        // With a time of 60 it goes on 60 seconds after the one that saw the input come on.
        return first && this.steady >= time;
      case DEFS.PLF_DELAYEDOFF:
        return first || this.steady < time;
      case DEFS.PLF_CYCLE:
        // A time of 10 gives ten seconds on, then ten off. With a time of 0 the division gives no
        // even number, so it stays off.
        return first && Math.floor(this.steady / time) % 2 === 0;
      case DEFS.PLF_SRFLIPFLOP:
        // The second input resets and wins over the first. Here isOn still holds the result of the
        // previous second.
        return !second && (first || this.isOn);
      default:
        return false;
    }
  }

  private isInputOn(input: 0 | 1): boolean {
    const word = this.value(input ? 'PROGLOGIC1_INPUT2' : 'PROGLOGIC1_INPUT1');
    // The group starts at bit 11 and the resource takes the five bits from 6 on: 2112 is group 1,
    // resource 1.
    const [group, resource] = [word >> 11, (word >> 6) & 31];
    switch (group) {
      case DEFS.SPF_PERMANENT:
        return true;
      case DEFS.SPF_CLOCKTIMER:
        return isTimerOn(this.device, resource);
      case DEFS.SPF_PROGLOGIC:
        return isLogicOn(this.device, resource);
      default:
        // Within the hysteresis a sensor keeps its last answer, so each input remembers its own.
        // Groups that are no sensor function give undefined and count as off.
        this.controls[input] = isSensorControlOn(this.device, group, resource, this.controls[input]);
        return this.controls[input] ?? false;
    }
  }

  private value(parameter: Parameter): number {
    return Number(this.device.get(this.code(parameter)));
  }

  private code(parameter: Parameter): number {
    return this.device.code(parameter, this.index);
  }
}
