/*
 * Simulates dosing pumps second by second and answers reads of their codes from that running
 * state. Presets are first written into the device's codes; from then on the plan, flow and
 * thresholds are read back from there, so a changed setting takes effect without a restart. Once a
 * second a pump looks for a dose that is due, settles its direction, and moves an amount that
 * changes what is missing and the container's level. Alarms and the state word are worked out from
 * the same fields at the moment they are read.
 */
import { Family, isLargeController } from '@core/model/family';
import type { DeviceState, Feature, Parameter } from '../device-types';
import { runsToday } from './timers';

interface Pump {
  name?: string;
  /**
   * Packed: bits 0-1 the speed, bit 3 enables level alarms, bits 4-6 the kind of plan, bit 7
   * counts days by interval, and from bit 8 on the number of doses. 1065 is 4 × 256 + 41: four
   * doses, plan kind 2, alarms on, speed 1.
   */
  props: number;
  /**
   * Bit 2 makes capacity and threshold count in hundreds, bits 3-12 say how much to slow down if
   * bit 14 is set, and bit 15 marks a container that is emptied rather than filled.
   */
  props2: number;
  /** Of each of the equal doses, and of the container: in the device's units. */
  dose?: number;
  capacity?: number;
  threshold?: number;
  level?: number;
  /** Minutes after midnight, and tenths of a mL. */
  times?: [number, number][];
  interval?: number;
  settings?: Partial<Record<Parameter, number>>;
}

const PUMPS: Pump[] = [
  { name: 'Calcium', props: 1065, props2: 61440, dose: 25, capacity: 1000, threshold: 100, level: 800 },
  {
    name: 'KH',
    props: 954,
    props2: 57348,
    times: [
      [0, 20],
      [8 * 60, 50],
      [20 * 60, -15],
    ],
    interval: 3,
    capacity: 50,
    threshold: 5,
    level: 3500,
    settings: {
      DOSINGPUMP1_CONTROLMODE: 1 | (100 << 8),
      DOSINGPUMP1_CONTROLATDEVIATION: 10,
      DOSINGPUMP1_CONTROLFACTOR: 1,
      DOSINGPUMP1_CONTROLFACTORLIMITUP: 5,
      DOSINGPUMP1_CONTROLFACTORLIMITDOWN: 5,
    },
  },
  { name: 'Waste', props: 1065, props2: 24576, dose: 25, capacity: 1000, threshold: 400, level: 0 },
  {
    props: 513,
    props2: 49152,
    threshold: 250,
    times: [
      [60, 10],
      [120, 10],
      [180, 10],
      [240, 10],
      [300, 10],
    ],
  },
  // Runs with the third switch channel.
  { props: 1065, props2: 57344, dose: 25, settings: { DOSINGPUMP1_OPERATIONMODE: 128 | 2 } },
];

/** The first pump of a doser fills and drains water for its second level control. */
const LEVEL_CONTROL = 176;
const PUMPS_OF_A_DOSER = 4;

const DAILY = 127;
const FLOW = 1000;
const MINUTE = 60_000;
const DAY = 24 * 60;
/**
 * Both are bits of the state word as well, so they must not collide with its 4, 16, 32 and 64.
 */
const [WARNING, ALARM] = [8, 128];

/** Pumps that dose by their plan, by hand and to be calibrated, out of containers or into them. */
export const dosingPumps: Feature = (device) => {
  const count = device.count('DOSINGPUMP1_PROPS');
  if (!count) return;
  const isDoser = !isLargeController(device);
  device.set(device.code('GETDOSINGPUMPCOUNT'), device.family === Family.Medrix4 ? count : 16);
  device.set(device.code('USEDPUMPSCOUNT'), PUMPS_OF_A_DOSER);
  const installed = isDoser ? PUMPS.slice(0, PUMPS_OF_A_DOSER) : PUMPS;
  // Pumps beyond the presets get undefined here and so the constructor's default, whose props of
  // 32 hold a dose count of 0: they plan nothing.
  const pumps = Array.from({ length: count }, (_, index) => new DosingPump(device, index, installed[index]));
  if (isDoser) device.set(device.code('DOSINGPUMP1_LEVELCONTROL'), LEVEL_CONTROL);
  pumps.forEach((pump, index) => {
    device.shared.raise('DOSERALARMMASK', index, () => pump.levelState() === ALARM);
    device.shared.raise('DOSERWARNINGMASK', index, () => pump.levelState() === WARNING);
  });
  device.everySecond(() => pumps.forEach((pump) => pump.runOneSecond()));
  device.report('dosingPumps', () => pumps.map(({ dosed, seconds }) => ({ dosed, seconds })));
};

class DosingPump {
  /** mL that have passed the pump, whatever the direction, and how long it has run. */
  dosed = 0;
  seconds = 0;

  private level: number;
  /** Runs by hand until it is told to stop: the direction. */
  private manual = 0;
  /** mL that are still to be dosed; below 0 in reverse. */
  private missing = 0;
  /**
   * In milliseconds of Date.now(); 0 means that no calibration runs.
   */
  private calibrationEnds = 0;
  /**
   * The last minute whose plan was looked at; -1 matches no time of day, so the first second
   * already counts.
   */
  private minute = -1;

  constructor(
    private readonly device: DeviceState,
    private readonly index: number,
    { name = '', props, props2, times = [], interval, settings = {}, ...pump }: Pump = { props: 32, props2: 57344 },
  ) {
    this.level = pump.level ?? 0;
    this.set('DOSINGPUMP1_PROPS', props);
    this.set('DOSINGPUMP1_PROPS2', props2);
    this.set('DOSINGPUMP1_MAXSPEED', props & 3);
    this.set('DOSINGPUMP1_DOW_INT', interval ?? DAILY);
    this.set('DOSINGPUMP1_RATEPERDOSING', pump.dose ?? 0);
    this.set('DOSINGPUMP1_FLOWRATE', FLOW);
    this.set('DOSINGPUMP1_CAPACITY', pump.capacity ?? 0);
    this.set('DOSINGPUMP1_ALARMTHRESHOLD', pump.threshold ?? 0);
    for (const [parameter, value] of Object.entries(settings)) this.set(parameter as Parameter, value);
    times.forEach(([start, rate], slot) => {
      this.set('DOSINGPUMP1_START1', start, 2 * slot);
      this.set('DOSINGPUMP1_RATE1', rate, 2 * slot);
    });
    device.set(this.nameCode(), name);

    // Without a writer, undefined is handed on instead of a function.
    const define = (parameter: Parameter, read: () => number, write?: (value: number) => void) =>
      device.define(device.code(parameter, index), read, write && ((value) => write(Number(value))));
    // Only the reading is rounded. The field keeps its fractions, as one second often moves less
    // than 2 mL.
    define(
      'DOSINGPUMP1_FILLINGLEVEL',
      () => Math.round(this.level),
      (level) => (this.level = level),
    );
    // Bit 16 starts and bit 4 reverses: 16 runs forwards, 20 backwards, and a word without 16 ends
    // the manual run.
    define('DOSINGPUMP1_STATE', this.state, (word) => (this.manual = word & 16 ? (word & 4 ? -1 : 1) : 0));
    define('DOSINGPUMP1_DOSESPECIFICAMOUNT', () => 0, this.dose);
    define(
      'DOSINGPUMP1_CALIBRATION',
      () => Number(this.isCalibrating()),
      (on) => (this.calibrationEnds = on ? Date.now() + MINUTE : 0),
    );
    define('DOSINGPUMP1_DAILYDOSINGAMOUNT', () => Math.round(this.daily()));
    // In tenths of a day: 800 mL at 10 mL a day give 800. The check avoids a division by 0 where
    // nothing is planned.
    define('DOSINGPUMP1_LASTSFORDAYS', () => (this.daily() ? Math.round((10 * this.level) / this.daily()) : 0));
  }

  runOneSecond(): void {
    this.beginPlannedDose();
    const direction = this.direction();
    if (!direction) return;
    let amount = this.flow() / 60;
    // The last second gives only the rest, so that the missing amount ends at exactly 0 and the
    // pump stops. At 100 mL a minute, a dose of 2 mL takes 1.67 and then 0.33 mL.
    if (this.missing) amount = Math.min(amount, Math.abs(this.missing));
    if (this.missing) this.missing -= direction * amount;
    this.seconds++;
    this.dosed += amount;
    // Running in reverse turns the effect round: it refills a container that is otherwise emptied.
    // With a capacity of 0 the level stays as it is.
    if (this.value('DOSINGPUMP1_CAPACITY')) this.level += (this.isEmptied() ? -1 : 1) * direction * amount;
  }

  /** Which of the two it sends, if any. */
  levelState(): typeof ALARM | typeof WARNING | 0 {
    const unit = this.value('DOSINGPUMP1_PROPS2') & 4 ? 100 : 1;
    const capacity = unit * this.value('DOSINGPUMP1_CAPACITY');
    const threshold = unit * this.value('DOSINGPUMP1_ALARMTHRESHOLD');
    if (!capacity || !threshold || !(this.value('DOSINGPUMP1_PROPS') & 8)) return 0;
    // For a capacity of 50 and a threshold of 5 in hundreds, the alarm comes at 500 mL and the
    // warning at 1000 mL.
    if (this.isEmptied()) return this.level <= threshold ? ALARM : this.level <= 2 * threshold ? WARNING : 0;
    // When filling, the warning comes at twice the alarm's distance from full: 1000 and 800 give
    // 600. With a threshold of 400 the result is -200, and there is no warning.
    const warning = capacity - 2 * (capacity - threshold);
    return this.level >= threshold ? ALARM : warning > 0 && this.level >= warning ? WARNING : 0;
  }

  /**
   * An arrow function held in a field, like the one for doses, because it is handed over without
   * its object and still needs this.
   */
  private readonly state = (): number => {
    const direction = this.direction();
    return (
      (direction < 0 ? 4 : 0) |
      (this.manual || this.missing ? 16 : 0) |
      (this.isCalibrating() ? 32 : 0) |
      (direction ? 64 : 0) |
      this.levelState()
    );
  };

  /** 0 ends whatever was begun by hand. */
  private readonly dose = (tenths: number): void => {
    this.manual = 0;
    this.missing = tenths / 10;
  };

  private direction(): number {
    // The order is the priority: the hand, then a dose under way, then calibration or the switch
    // channel, which both run forwards.
    return this.manual || Math.sign(this.missing) || Number(this.isCalibrating() || this.isDriven());
  }

  /** By the switch channel that it follows. */
  private isDriven(): boolean {
    // Devices without this code count as mode 0, which follows no channel.
    const mode = this.device.code('DOSINGPUMP1_OPERATIONMODE') < 0 ? 0 : this.value('DOSINGPUMP1_OPERATIONMODE');
    return (mode & 128) > 0 && ((Number(this.device.get(this.device.code('SP_STATE'))) >> (mode & 127)) & 1) === 1;
  }

  private isCalibrating(): boolean {
    return Date.now() < this.calibrationEnds;
  }

  /** mL a minute. */
  private flow(): number {
    const isSlowed = !this.isCalibrating() && (this.value('DOSINGPUMP1_PROPS2') & (1 << 14)) > 0;
    // 61440 holds 512 in these bits, which leaves 512 of 1024 steps: half of 100 mL a minute.
    const steps = isSlowed ? 1024 - ((this.value('DOSINGPUMP1_PROPS2') >> 3) & 1023) : 1024;
    return ((this.value('DOSINGPUMP1_FLOWRATE') / 10) * steps) / 1024;
  }

  private isEmptied(): boolean {
    return (this.value('DOSINGPUMP1_PROPS2') & (1 << 15)) > 0;
  }

  private beginPlannedDose(): void {
    const now = Number(this.device.get(this.device.code('TIME')));
    // Called every second, but a minute may add its doses only once.
    if (now === this.minute) return;
    this.minute = now;
    const props = this.value('DOSINGPUMP1_PROPS');
    const days = [this.value('DOSINGPUMP1_DOW_INT'), this.value('DOSINGPUMP1_DAYOFFSET')] as const;
    if (!runsToday(this.device, (props & 128) > 0, ...days)) return;
    // Added rather than assigned, so a dose that is still running is not lost when the next one
    // begins.
    for (const [start, rate] of this.plan()) if (start === now) this.missing += rate / 10;
  }

  private plan(): [start: number, tenths: number][] {
    const props = this.value('DOSINGPUMP1_PROPS');
    const count = props >> 8;
    const places = Array.from({ length: count }, (_, place) => place);
    const first = this.value('DOSINGPUMP1_SYNCTIME');
    const dose = this.value('DOSINGPUMP1_RATEPERDOSING');
    switch ((props >> 4) & 7) {
      case 2:
        // Spread evenly from the first time and wrapped at midnight: four doses from 1200 on fall
        // at 1200, 120, 480 and 840.
        return places.map((place) => [(first + Math.floor((place * DAY) / count)) % DAY, dose]);
      case 3:
        // Starts and rates lie alternately in the codes, hence the step of two, as in the
        // constructor.
        return places.map((place) => [
          this.value('DOSINGPUMP1_START1', 2 * place),
          this.value('DOSINGPUMP1_RATE1', 2 * place),
        ]);
      default:
        return [];
    }
  }

  private daily(): number {
    // With bit 7 set, the setting is a number of days: 2 + 5 + 1.5 mL every 3 days make about 2.8
    // a day. Reversed doses count by their size.
    const days = this.value('DOSINGPUMP1_PROPS') & 128 ? this.value('DOSINGPUMP1_DOW_INT') : 1;
    return this.plan().reduce((sum, [, tenths]) => sum + Math.abs(tenths) / 10, 0) / days;
  }

  private value(parameter: Parameter, offset = 0): number {
    return Number(this.device.get(this.device.code(parameter, this.index) + offset));
  }

  private set(parameter: Parameter, value: number, offset = 0): void {
    const code = this.device.code(parameter, this.index);
    // A missing code is negative, and adding an offset to it could hit a code that belongs to
    // something else.
    if (code >= 0) this.device.set(code + offset, value);
  }

  private nameCode(): number {
    const first = this.device.code('DESCRIPTIONS_START');
    if (first < 0) return this.device.code('DOSINGPUMPDESCRIPTION1_01', this.index);
    // The names lie in two blocks: pumps 0 to 15 at 184 to 199, and from pump 16 on at 220.
    return first + (this.index < 16 ? 184 : 220 - 16) + this.index;
  }
}
