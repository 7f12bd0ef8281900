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
  /** Start and end; in cyclic mode the shortest and longest time on, then off; when feeding, time and portions. */
  times?: [number, number][];
  /** Times a day, where they aren't listed. */
  count?: number;
  /** Runs every so many days instead of on all weekdays. */
  interval?: number;
  /** Bits that only the device understands. */
  reserved?: number;
}

const DAILY = 127;
const DAY_MODE_INTERVAL = 1 << 10;
const DAY = 24 * 60;

const TIMERS: Record<number, Timer> = {
  0: { mode: Mode.Normal, times: [[8 * 60, 20 * 60]] },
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
    times: [
      [9 * 60, 2],
      [18 * 60, 3],
    ],
  },
  31: { mode: Mode.AutomaticDosing, count: 24, reserved: 5 },
};

/** Timers of every kind; the others are empty. */
export const timers: Feature = (device) => {
  const count = device.count('TIMER1_PROPS');
  device.set(device.code('GETTIMERCOUNT'), count);
  for (const [index, timer] of Object.entries(TIMERS)) if (Number(index) < count) install(device, timer, Number(index));
};

function install(device: DeviceState, { mode, times = [], count, interval, reserved = 0 }: Timer, index: number): void {
  const set = (parameter: Parameter, value: number, offset = 0) =>
    device.set(device.code(parameter, index) + offset, value);
  const timesCount = count ?? times.length;
  set('TIMER1_PROPS', (timesCount << 11) | (interval ? DAY_MODE_INTERVAL : 0) | (mode << 7) | reserved);
  set('TIMER1_DOW_INT', interval ?? DAILY);
  times.forEach(([start, end], slot) => {
    set('TIMER1_START1', start, 2 * slot);
    set('TIMER1_END1', end, 2 * slot);
  });
}

/** Whether a timer has its output on, by the device's clock. */
export function isTimerOn(device: DeviceState, index: number): boolean {
  const value = (parameter: Parameter, offset = 0) => Number(device.get(device.code(parameter, index) + offset));
  const [today, now] = [value('DATE'), value('TIME')];
  const props = value('TIMER1_PROPS');
  const days = value('TIMER1_DOW_INT');
  // Day 0 of the device's calendar was a Saturday, and the bits of the weekdays begin with Monday.
  const runsToday =
    props & DAY_MODE_INTERVAL
      ? (today - value('TIMER1_DAYOFFSET')) % Math.max(1, days) === 0
      : (days >> ((today + 5) % 7)) & 1;
  if (!runsToday) return false;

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
    default:
      return false;
  }
}
