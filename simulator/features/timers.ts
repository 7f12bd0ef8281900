import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { isDosingPump } from '@core/model/family';
import type { DeviceState, Feature, Parameter } from '../device-types';

enum Mode {
  Normal,
  Short,
  AutomaticDosing,
  ManualDosing,
  StartEvent,
  Cyclic,
  Feeding,
}

interface Timer {
  mode: Mode;
  name?: string;
  /** Start and end; in cyclic mode the shortest and longest time on, then off; when feeding, time and portions. */
  times?: [number, number][];
  /** Times a day, where they aren't listed. */
  count?: number;
  /** Tenths of a mL: each dose, and what the pump moves a minute. */
  dose?: number;
  flowRate?: number;
  /** Runs every so many days instead of on all weekdays. */
  interval?: number;
  /** Bits that only the device understands. */
  reserved?: number;
}

const DAILY = 127;
const DAY_MODE_INTERVAL = 1 << 10;
const DAY = 24 * 60;

const TIMERS: Record<number, Timer> = {
  0: { mode: Mode.Normal, name: 'Refugium', times: [[8 * 60, 20 * 60]] },
  1: { mode: Mode.Short, times: [[12 * 60, 90]] },
  2: {
    mode: Mode.Cyclic,
    times: [
      [5, 10],
      [10, 20],
      [2, 4],
      [5, 10],
    ],
  },
  3: { mode: Mode.Normal, times: [[10 * 60, 11 * 60]], interval: 7 },
  4: {
    mode: Mode.Feeding,
    name: 'Feeding',
    times: [
      [9 * 60, 2],
      [18 * 60, 3],
    ],
  },
  31: { mode: Mode.AutomaticDosing, count: 24, dose: 5, flowRate: 400, reserved: 5 },
};

/** Timers of every kind; the others are empty. */
export const timers: Feature = (device) => {
  const count = device.count('TIMER1_PROPS');
  device.set(device.code('GETTIMERCOUNT'), count);
  // Dosing pumps know few modes.
  const isPump = isDosingPump(device);
  const firstName = device.code('TIMERDESCRIPTION1');
  for (let index = 0; index < count; index++) {
    const timer = isPump && index > 0 ? undefined : TIMERS[index];
    if (timer) install(device, timer, index);
    if (firstName >= 0) device.set(firstName + index, timer?.name ?? '');
  }
};

function install(device: DeviceState, timer: Timer, index: number): void {
  const { mode, times = [], count, dose = 0, flowRate = 0, interval, reserved = 0 } = timer;
  const set = (parameter: Parameter, value: number, offset = 0) => {
    const code = device.code(parameter, index);
    if (code >= 0) device.set(code + offset, value);
  };
  const timesCount = count ?? times.length;
  set('TIMER1_PROPS', (timesCount << 11) | (interval ? DAY_MODE_INTERVAL : 0) | (mode << 7) | reserved);
  set('TIMER1_DOW_INT', interval ?? DAILY);
  set('TIMER1_RATEPERDOSING', dose);
  set('TIMER1_FLOWRATE', flowRate);
  times.forEach(([start, end], slot) => {
    set('TIMER1_START1', start, 2 * slot);
    set('TIMER1_END1', end, 2 * slot);
  });
}

/** Whether something runs today: in a cycle of so many days, or on the weekdays whose bits are set. */
export function runsToday(device: DeviceState, isCycle: boolean, days: number, offset: number): boolean {
  const today = Number(device.get(device.code('DATE')));
  // Day 0 of the device's calendar was a Saturday, and the bits of the weekdays begin with Monday.
  return isCycle ? (today - offset) % Math.max(1, days) === 0 : ((days >> ((today + 5) % 7)) & 1) === 1;
}

/** Runs an action each time that the timer goes on which this code names, as feed pauses and feeders do. */
export function whenTimerStarts(device: DeviceState, code: number, action: () => void): void {
  let wasOn = false;
  device.everySecond(() => {
    const word = Number(device.get(code) ?? 0);
    const isOn = (word & DEFS.FEEDER_ACTIVATEDBYTIMER) > 0 && isTimerOn(device, (word & DEFS.FEEDER_TIMERMASK) >> 8);
    if (isOn && !wasOn) action();
    wasOn = isOn;
  });
}

/** Whether a timer has its output on, by the device's clock. */
export function isTimerOn(device: DeviceState, index: number): boolean {
  const value = (parameter: Parameter, offset = 0) => Number(device.get(device.code(parameter, index) + offset));
  const now = value('TIME');
  const props = value('TIMER1_PROPS');
  const isCycle = (props & DAY_MODE_INTERVAL) > 0;
  if (!runsToday(device, isCycle, value('TIMER1_DOW_INT'), value('TIMER1_DAYOFFSET'))) return false;

  const slots = Array.from({ length: props >> 11 }, (_, slot) => ({
    start: value('TIMER1_START1', 2 * slot),
    end: value('TIMER1_END1', 2 * slot),
  }));
  switch ((props >> 7) & 7) {
    case Mode.Normal:
      return slots.some(({ start, end }) => (now - start + DAY) % DAY < (end - start + DAY) % DAY);
    case Mode.Short:
      return slots.some(({ start, end }) => now >= start && (now - start) * 60 < end);
    case Mode.Cyclic: {
      const [on, off] = slots;
      return !!on && !!off && now % (on.end + off.end) < on.end;
    }
    case Mode.Feeding:
      return slots.some(({ start }) => now === start);
    default:
      return false;
  }
}
