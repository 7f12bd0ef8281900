/*
 * Simulates pumps that run in groups. Startup writes each group's settings into the device, and
 * later reads of a pump's power work from those stored words, so rewriting them changes the
 * result. A read finds the group that has the pump, lets it pick the interval that holds now, and
 * turns that interval's wave into a percentage. Medrix4 controllers get intervals, names and six
 * groups; the others run on the standard settings alone.
 */
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { Family } from '@core/model/family';
import type { DeviceState, Feature, Parameter } from '../device-types';
import { isSwitchOn } from './stirrers';
import { isTimerOn } from './timers';

const HOUR = 60;
const DAY = 24 * HOUR;
const INTERVAL = 11;
const MOST_INTERVALS = 12;
const STANDARD_RUNS = 255;
const [FIRST_GROUP_NAME, FIRST_PUMP_NAME, FIRST_SET_NAME] = [252, 236, 264];
const [BY_CLOCK, BY_TIMER, BY_SWITCH] = [0, 1, 2];
const { CURRENTPUMPGROUPMODE_PERMANENT: PERMANENT, CURRENTPUMPGROUPMODE_SEQUENCE1: SEQUENCE } = DEFS;
const { CURRENTPUMPGROUPMODE_RANDOM: RANDOM, CURRENTPUMPGROUPMODE_SURGE1: SURGE } = DEFS;
const SINUS = 1;

/**
 * What `details` means depends on `by`: a timer's index or a switch channel. By the clock, `start`
 * and `end` count instead, in minutes since midnight.
 */
interface Interval {
  readonly mode: number;
  readonly by?: number;
  readonly details?: number;
  readonly start?: number;
  readonly end?: number;
  readonly name?: string;
}

interface Group {
  readonly pumps: number;
  readonly mode: number;
  readonly name?: string;
  readonly night?: boolean;
  readonly intervals?: readonly Interval[];
}

/**
 * Bit n of `pumps` stands for pump n: 0b100011 takes pumps 0, 1 and 5. The order of the intervals
 * is their priority.
 */
const GROUPS: Readonly<Record<number, Group>> = {
  0: {
    pumps: 0b100011,
    mode: RANDOM,
    name: 'Front',
    night: true,
    intervals: [
      { mode: PERMANENT, by: BY_TIMER, details: 2 },
      { mode: SURGE, by: BY_SWITCH, details: 4 },
      { mode: SEQUENCE, start: 8 * HOUR, end: 12 * HOUR, name: 'Morning' },
      { mode: PERMANENT, start: 22 * HOUR, end: 2 * HOUR },
    ],
  },
  1: { pumps: 0b1100, mode: PERMANENT },
  4: { pumps: 0b10000000, mode: PERMANENT, intervals: [{ mode: SEQUENCE, start: 10 * HOUR, end: 11 * HOUR }] },
};
const UNUSED: Group = { pumps: 0, mode: 0 };

/** Pumps that a controller of their own drives tell more of themselves. */
const WITH_INFO = [0, 5];

/** Groups of pumps that make waves: each runs its first interval that holds, or its standard. */
export const streamGroups: Feature = (device) => {
  const pumps = device.count('CURRENTCONTROL_PUMP1MIN');
  if (!pumps) return;
  const isLarge = device.family === Family.Medrix4;
  const count = isLarge ? 6 : device.count('CURRENTCONTROL_GROUP1PUMPASSIGNMENTS');
  device.set(device.code('GETCURRENTPUMPCOUNT'), pumps);
  device.set(device.code('GETCURRENTPUMPGROUPCOUNT'), count);
  const groups = Array.from({ length: count }, (_, index) => new StreamGroup(device, index, isLarge));
  for (let pump = 0; pump < pumps; pump++) {
    const settings = { CURRENTCONTROL_PUMP1MIN: 20, CURRENTCONTROL_PUMP1MAX: 80, CURRENTCONTROL_PUMP1NIGHTVALUE: 30 };
    for (const [code, value] of Object.entries({ ...settings, CURRENTCONTROL_PUMP1THUNDERSVALUE: 100 }))
      device.set(device.code(code as Parameter, pump), value);
    // Evaluated at each read. When several groups claim a pump the first one decides, and a pump
    // without a group stands still.
    const power = () => groups.find((group) => group.has(pump))?.powerOf(pump) ?? 0;
    device.define(device.code('CURRENTPUMP1_ACTPERCENT', pump), power);
    device.define(device.code('CURRENTPUMP1_COMPLETEINFO', pump), () => {
      // The speed goes low byte first: 80 percent gives 1920, sent as 128 and 7.
      const speed = 24 * power();
      return new Uint8Array(WITH_INFO.includes(pump) ? [2, 0, 26, 44, 1, speed & 255, speed >> 8] : [0]);
    });
  }
  if (isLarge) device.set(device.code('DESCRIPTIONS_START') + FIRST_PUMP_NAME, 'Left');
};

class StreamGroup {
  constructor(
    private readonly device: DeviceState,
    private readonly index: number,
    private readonly isLarge: boolean,
  ) {
    const { pumps, mode, name = '', night = false, intervals = [] } = GROUPS[index] ?? UNUSED;
    const count = isLarge ? intervals.length : 0;
    this.set('PUMPASSIGNMENTS', pumps);
    // The mode sits in the low four bits, the night flag in bit 7, the number of intervals from
    // bit 8 on. On a large controller group 0 adds 128 and 4 * 256 to its mode. `powerOf` and
    // `running` take the word apart the same way.
    this.set('STD_PROPS', mode | (night ? 1 << 7 : 0) | (count << 8));
    this.set('STD_WAVEFORMPATTERN', SINUS);
    this.setDurations('STD', 120, 480);
    this.set('STD_RNDREDUCTION_INTENSITYINVERSE', isLarge ? 50 | (40 << 8) : 50);
    this.set('NIGHTDECSTART', 21 * HOUR);
    this.set('NIGHTDECEND', 7 * HOUR);
    if (!isLarge) return;
    device.define(device.code('CURRENTGROUP1_ACTINTERVAL', index), () => this.running());
    const names = device.code('DESCRIPTIONS_START');
    if (index < 4) device.set(names + FIRST_GROUP_NAME + index, name);
    intervals.forEach((interval, slot) => {
      const { mode, by = BY_CLOCK, details = 0, start = 0, end = 0, name = '' } = interval;
      this.set('INT1_PROPS', mode | (by << 4), slot);
      this.set('INT1_ACTIVATIONDETAILS', details, slot);
      this.set('INT1_START', start, slot);
      this.set('INT1_END', end, slot);
      this.set('INT1_WAVEFORMPATTERN', SINUS, slot);
      this.setDurations('INT1', 60, 180, slot);
      this.set('INT1_RNDREDUCTION_INTENSITYINVERSE', 30 << 8, slot);
      // Each group spans 13 places, and its intervals begin at the second: slot 2 of group 0 lands
      // at 264 + 0 + 2 + 1 = 267.
      device.set(names + FIRST_SET_NAME + 13 * index + slot + 1, name);
    });
  }

  has(pump: number): boolean {
    return ((this.value('PUMPASSIGNMENTS') >> pump) & 1) === 1;
  }

  /** The wave between the pump's limits, unless it is night, or fish are fed. */
  powerOf(pump: number): number {
    const setting = (parameter: Parameter) => Number(this.device.get(this.device.code(parameter, pump)));
    const [least, most] = [setting('CURRENTCONTROL_PUMP1MIN'), setting('CURRENTCONTROL_PUMP1MAX')];
    const reaction = setting('CURRENTCONTROL_PUMP1MODE');
    const pauses = Number(this.device.get(this.device.code('FEEDPAUSE_ACTIVITYSTATE')) ?? 0);
    // A pump gives way only to an active feed pause whose bit is also set in its own mode; it then
    // stops or falls to its minimum.
    if (reaction & pauses & DEFS.CURRENTPUMPFPMODE_REACTONMASK)
      return reaction & DEFS.CURRENTPUMPFPMODE_COMPLETEOFF ? 0 : least;
    const running = this.isLarge ? this.running() : STANDARD_RUNS;
    const [set, slot] = running === STANDARD_RUNS ? (['STD', 0] as const) : (['INT1', running] as const);
    if (!(this.value(`${set}_PROPS`, slot) & 15)) return 0;
    const isNight = holds(this.now(), this.value('NIGHTDECSTART'), this.value('NIGHTDECEND'));
    // The night flag comes from the standard settings even while an interval runs.
    if (this.value('STD_PROPS') & (1 << 7) && isNight) return setting('CURRENTCONTROL_PUMP1NIGHTVALUE');
    // Stored in units of 10 ms: 1400 makes 14 s. The fallback keeps the modulo below from working
    // with 0.
    const length = this.value(`${set}_MAXWAVEDURATION`, slot) * 10 || 1000;
    const hasWaves = (this.value(`${set}_WAVEFORMPATTERN`, slot) & 255) > 0;
    const wave = hasWaves ? (1 + Math.sin((2 * Math.PI * (Date.now() % length)) / length)) / 2 : 1;
    const intensity = 1 - (this.value(`${set}_RNDREDUCTION_INTENSITYINVERSE`, slot) >> 8) / 100;
    // With limits of 20 and 80, the crest of a wave and 40 in the high byte: 20 + 60 * 1 * 0.6 =
    // 56.
    return Math.round(least + (most - least) * wave * intensity);
  }

  /** The first interval that holds. */
  private running(): number {
    // Four bits can say 15, more than there are slots. Slot 0 is a valid find, hence `??` and not
    // `||` below.
    const count = Math.min((this.value('STD_PROPS') >> 8) & 15, MOST_INTERVALS);
    const slot = Array.from({ length: count }, (_, slot) => slot).find((slot) => this.isOn(slot));
    return slot ?? STANDARD_RUNS;
  }

  private isOn(slot: number): boolean {
    const details = this.value('INT1_ACTIVATIONDETAILS', slot);
    switch ((this.value('INT1_PROPS', slot) >> 4) & 7) {
      case BY_CLOCK:
        return holds(this.now(), this.value('INT1_START', slot), this.value('INT1_END', slot));
      case BY_TIMER:
        return isTimerOn(this.device, details);
      case BY_SWITCH:
        return isSwitchOn(this.device, details);
      // The low four bits of the details pick maintenances, the next four feed pauses, and one
      // common bit is enough: 0x20 holds while bit 1 of the feed pause word is set.
      default: {
        const word = (parameter: Parameter) => Number(this.device.get(this.device.code(parameter)) ?? 0) & 15;
        const activities = word('MAINTENANCE_ACTIVITYSTATE') | (word('FEEDPAUSE_ACTIVITYSTATE') << 4);
        return (details & activities) > 0;
      }
    }
  }

  private now(): number {
    return Number(this.device.get(this.device.code('TIME')));
  }

  private setDurations(set: 'STD' | 'INT1', shortest: number, longest: number, slot = 0): void {
    this.set(`${set}_MINDURATION`, shortest, slot);
    this.set(`${set}_MAXDURATION`, longest, slot);
    this.set(`${set}_MINWAVEDURATION`, 800, slot);
    this.set(`${set}_MAXWAVEDURATION`, 1400, slot);
  }

  private set(name: string, value: number, slot = 0): void {
    this.device.set(this.code(name, slot), value);
  }

  private value(name: string, slot = 0): number {
    return Number(this.device.get(this.code(name, slot)));
  }

  /** Large controllers have further groups in a second place, small ones other names. */
  private code(name: string, slot: number): number {
    const small = name.replace('STD_', '').replace('PATTERN', '').replace('_INTENSITYINVERSE', '');
    const parameter = `CURRENTCONTROL_GROUP1${this.isLarge ? `_${name}` : small}` as Parameter;
    if (this.index < 4) return this.device.code(parameter, this.index) + INTERVAL * slot;
    // From group 4 on, the distance between the two blocks is measured on one setting and added to
    // the first group's code of the wanted one, so both blocks must have the same layout. The
    // first block is taken at index 0, the second at 1 for group 5.
    const [first, second] = (
      ['CURRENTCONTROL_GROUP1_NIGHTDECSTART', 'CURRENTCONTROL_GROUP5_NIGHTDECSTART'] as const
    ).map((code, block) => this.device.code(code, block && this.index - 4));
    return this.device.code(parameter) + second! - first! + INTERVAL * slot;
  }
}

/**
 * The end is excluded. Counting from the start carries a span over midnight: 22:00 to 2:00 lasts
 * 240 minutes, and 1:00 lies 180 into it. Equal start and end never hold.
 */
const holds = (now: number, start: number, end: number): boolean =>
  (now - start + DAY) % DAY < (end - start + DAY) % DAY;
