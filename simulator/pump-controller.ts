/*
 * Fills the special codes of a bus device so that it answers as a controller of eleven pumps. The
 * codes object is the shared state: readers of `on.specialCodes` see what is stored here, while
 * some codes compute their answer or act when written. Each pump starts with the settings of
 * `settingsOf`, which those in `GIVEN` then overwrite. What a pump is running is worked out at
 * each read, from its settings and the state of the master.
 */
import type { DeviceState, Parameter, Value } from './device-types';
import type { BusDevice } from './features/bus-devices';
import { isStorm } from './features/light-effects';

const PUMPS = 11;
const INTERVALS = 12;
const HOUR = 60;
const DAY = 24 * HOUR;

// Where its codes lie, and how many further on those of the next pump.
const [MASK, COUNT, START, SETTINGS] = [10, 12, 13, 80];
const [PUMP_FIRMWARE, TYPE, STATE, RUNNING, INFOS] = [1000, 1001, 1002, 1003, 5];
const [CLEAR, END_ADDRESSING] = [2000, 2001];
const SERIAL_NUMBER = 3001;

/**
 * These go on where the indexes of the intervals, 0 to 11, end, so one number can tell either an
 * interval or one of these.
 */
const [STANDARD, FALLBACK, FEED_PAUSE, STORM, WATER_CHANGE, MAINTENANCE] = [12, 13, 14, 15, 16, 17];
const FIRST_DEFAULT = 73;
/** As the controller's first pump, and at half speed. */
const [LIKE_CONTROLLER, HALF_SPEED] = [65280, 127];

/**
 * This bit is part of `CONNECTED` (48 = 32 + 16), so a pump set to that state counts as assigned.
 */
const ASSIGNED = 16;
const CONNECTED = 48;

/** Pumps by their indexes, with those of their codes that aren't as they come. */
const GIVEN: Readonly<Record<number, { type: number; state: number; settings?: Record<number, number> }>> = {
  0: {
    ...{ type: 42, state: CONNECTED },
    settings: {
      [MASK]: 257,
      [COUNT]: 2,
      ...{ 13: 8 * HOUR, 14: 12 * HOUR, 15: 848, 16: 50 },
      ...{ 18: 20 * HOUR, 19: 6 * HOUR, 20: 316, 21: 0 },
    },
  },
  1: { type: 11, state: 112, settings: { 73: 2620, 74: 512 } },
  4: { type: 3, state: 51 },
};

/** Lets a controller for pumps of another maker do what it does, and a test assign pumps to it or release them. */
export function pumpController(on: BusDevice, master: DeviceState): void {
  const codes: Record<number, Value> = (on.specialCodes = { 900: 112, 901: 205 });
  const value = (code: number) => Number(codes[code]);
  // The empty default setter lets writes to a computed code pass without effect; with no setter
  // they would throw in a module.
  const define = (code: number, get: () => number, set: () => void = () => undefined) =>
    Object.defineProperty(codes, code, { get, set, enumerable: true, configurable: true });
  const release = (pump: number) => Object.assign(codes, settingsOf(pump), { [STATE + INFOS * pump]: 0 });

  for (let pump = 0; pump < PUMPS; pump++) {
    const { type = 255, state = 0, settings = {} } = GIVEN[pump] ?? {};
    release(pump);
    for (const [code, held] of Object.entries(settings)) codes[Number(code) + SETTINGS * pump] = held;
    Object.assign(codes, {
      [PUMP_FIRMWARE + INFOS * pump]: 203,
      [TYPE + INFOS * pump]: type,
      [STATE + INFOS * pump]: state,
      [SERIAL_NUMBER + pump]: `P-${10_001 + pump}`,
    });
    define(RUNNING + INFOS * pump, () => running(master, (code) => value(code + SETTINGS * pump)));
  }
  const all = Array.from({ length: PUMPS }, (_, pump) => pump);
  let isAddressing = true;
  define(
    CLEAR,
    () => 0,
    () => all.forEach(release),
  );
  define(
    END_ADDRESSING,
    () => 0,
    () => (isAddressing = false),
  );
  master.report(
    'pumpController',
    () => ({ isAddressing, assigned: all.filter((pump) => value(STATE + INFOS * pump) & ASSIGNED) }),
    (changes) => {
      // Taking a pump away here keeps its settings, unlike `release`. For example, `{ 2: true }`
      // sets code 1002 + 5 * 2 = 1012 to 48.
      for (const [pump, isAssigned] of Object.entries(changes))
        codes[STATE + INFOS * Number(pump)] = isAssigned ? CONNECTED : 0;
    },
  );
}

/** As they come. */
function settingsOf(pump: number): Record<number, number> {
  const settings: Record<number, number> = { [MASK]: 0, [COUNT]: 0 };
  for (let i = 0; i < INTERVALS; i++) {
    const first = START + 5 * i;
    Object.assign(settings, { [first]: 0, [first + 1]: 0, [first + 2]: LIKE_CONTROLLER, [first + 3]: 0 });
  }
  for (let entry = STANDARD; entry <= MAINTENANCE; entry++) {
    const first = FIRST_DEFAULT + 3 * (entry - STANDARD);
    Object.assign(settings, { [first]: entry === FALLBACK ? HALF_SPEED : LIKE_CONTROLLER, [first + 1]: 0 });
  }
  return Object.fromEntries(Object.entries(settings).map(([code, held]) => [Number(code) + SETTINGS * pump, held]));
}

/** What the controller does goes before the intervals, if the pump takes part in it. */
function running(master: DeviceState, setting: (code: number) => number): number {
  const word = (parameter: Parameter, index = 0) => Number(master.get(master.code(parameter, index)) ?? 0);
  const mask = setting(MASK);
  // The mask has four bits for each kind, counted from `lowest`: the 257 of the first pump is bits
  // 0 and 8, so it joins only the first maintenance and the first feed pause.
  const takesPart = (lowest: number, isOn: (index: number) => boolean) =>
    [0, 1, 2, 3].some((index) => mask & (1 << (lowest + index)) && isOn(index));
  if (takesPart(8, (index) => (word('FEEDPAUSE_ACTIVITYSTATE') & (1 << index)) > 0)) return FEED_PAUSE;
  if (takesPart(0, (index) => word('MAINTENANCE_ISACTIVE', index) > 0)) return MAINTENANCE;
  if (takesPart(4, (index) => (word('LEVELSENSORCONTROL1_ACTSTATE', index) & 30) > 0)) return WATER_CHANGE;
  if (mask & (1 << 12) && isStorm(master)) return STORM;
  // Adding a day before the remainder lets an interval cross midnight: for 20:00 to 6:00 at 23:00,
  // 180 < 600 holds. The end is excluded, and equal ends never hold.
  const holds = (start: number, end: number) => (word('TIME') - start + DAY) % DAY < (end - start + DAY) % DAY;
  const intervals = Array.from({ length: setting(COUNT) }, (_, i) => START + 5 * i);
  // Where intervals overlap, the first one wins.
  const interval = intervals.findIndex((first) => holds(setting(first), setting(first + 1)));
  return interval < 0 ? STANDARD : interval;
}
