/*
 * Works out how light scenes, rain, thunderstorms and acclimation change the light of a device's
 * channels, and shows the phase and brightness of the moon. The feature writes the settings and
 * then keeps one Effects object per device, which the exported functions look up for other
 * features. Commands only store a scene and end times; whether something is active is decided by
 * comparing these with the clock at each read, so no timer has to end it. Devices without the
 * feature get no scene, no storm and undiminished light.
 */
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { isLuminaire } from '@core/model/family';
import type { DeviceState, Feature, Parameter, Value } from '../device-types';

const MINUTE = 60_000;
const FIRST_SCENE_NAME = 256;
const NOT_PART = 255;
/**
 * Doubles as the 16-bit mask that cuts written dates down.
 */
const UNSET = 65_535;
const NO_SCENE = -1;

/**
 * Also the fallback of setting() for codes that read as undefined. Weekday masks count from Monday
 * in bit 0, so 96 is Saturday and Sunday and 4 is Wednesday. The acclimation word 25,620 is 100 *
 * 256 + 20: it begins at 20 percent and ends at 100.
 */
const SETTINGS: Partial<Record<Parameter, Value>> = {
  THUNDERSTORM_COUNT: 2,
  THUNDERSTORM_DOW: 96,
  THUNDERSTORM_INTENSITY: 5,
  THUNDERSTORM_DARKENING: 80,
  THUNDERSTORM_FLASHBRIGHTNESS: 60,
  THUNDERSTORM_RNDDURATION: 0,
  THUNDERSTORM_RNDMINWAIT: 12,
  THUNDERSTORM_RNDMAXWAIT: 100,
  CLOUD_MAXNEXTCLOUDWAITINGTIME: 20,
  CLOUD_MINDURATION: 3,
  CLOUD_MAXDURATION: 30,
  CLOUD_MAXDARKENING: 70,
  MOON_START: 1080,
  MOON_END: 360,
  MOON_PROPERTIES: 0,
  MOON_MINBRIGHTNESS: 0,
  MOON_MAXBRIGHTNESS: 20,
  MOON_MOONSHINEDURATION: 600,
  MOON_FULLMOONCENITTIME: 60,
  MOON_DATEOFFULLMOON: 9499,
  MOON_DAYSOFMOONPHASE: 29_530,
  RAININGDAYS_DOW: 4,
  RAININGDAYS_DARKENING: 40,
  SEASONALLIGHTING_NOONTIME: 780,
  SEASONALLIGHTING_POINTCOINT: 3,
  ACCLIMATIONTIMER_PERCENTS: 25_620,
  TEMPDEPLIGHTRED_DELTATMIN: 10,
  TEMPDEPLIGHTRED_DELTATMAX: 30,
  TEMPDEPLIGHTRED_DELTATSHUTOFF: 50,
  TEMPDEPLIGHTRED_SENSORINDEX: 0,
  LIGHTSCENES_TIMEOUT: 60,
};

/** Minutes after midnight, and how long. */
const STORMS = [870, 10, 1200, 5];
/** Days after New Year, and the percentages of brightness and sun in one word. */
const SEASONS = [59, 20_540, 171, 25_700, 243, 23_130];

/**
 * Channels beyond a scene's list are left out of it, so Night touches only the first four.
 */
const SCENES = [
  { name: 'Feeding', percents: Array<number>(16).fill(50) },
  { name: 'Night', percents: [5, 5, 5, 5] },
];

/**
 * Held weakly, so an entry doesn't keep its device alive.
 */
const effects = new WeakMap<DeviceState, Effects>();

/** The percent to which a light scene sets a channel. */
export const lightInScene = (device: DeviceState, channel: number): number | undefined =>
  effects.get(device)?.percentInScene(channel);

/** What acclimation, rain and thunderstorms leave of a channel's light, from 0 to 1. */
export const lightLeft = (device: DeviceState, channel: number): number => effects.get(device)?.left(channel) ?? 1;

export const isStorm = (device: DeviceState): boolean => !!effects.get(device)?.isStorm();

/** Storms, scenes and what else changes the light of a day. Clouds, seasons and the water's warmth are only kept. */
export const lightEffects: Feature = (device) => {
  if (device.code('THUNDERSTORM_COUNT') < 0) return;
  const set = (parameter: Parameter, values: readonly number[]) =>
    values.forEach((value, place) => device.set(device.code(parameter) + place, value));
  for (const [parameter, value] of Object.entries(SETTINGS)) device.set(device.code(parameter as Parameter), value);
  set('THUNDERSTORM_START1', STORMS);
  set('SEASONALLIGHTING_DAY1', SEASONS);
  effects.set(device, new Effects(device));
};

class Effects {
  private stormEnds = 0;
  private scene = NO_SCENE;
  private sceneEnds = 0;

  constructor(private readonly device: DeviceState) {
    // Zero minutes ends a storm started by hand at once, but not one that is planned for now.
    device.shared.onCommand(DEFS.SF_THUNDERSTORM, (minutes) => (this.stormEnds = Date.now() + minutes * MINUTE));
    this.keepDates();
    this.showMoon();
    if (device.code('LIGHTSCENE_STATUS') >= 0) this.playScenes();
  }

  /**
   * Undefined means that the scene has no say and the caller goes on to the normal day, whereas 0
   * really switches the channel off. Any byte above 100 counts as not taking part.
   */
  percentInScene(channel: number): number | undefined {
    if (!this.isScene()) return undefined;
    const percents = this.device.get(this.device.code('LIGHTSCENE1_PERCENT', this.scene)) as Uint8Array;
    const percent = percents[channel] ?? NOT_PART;
    return percent <= 100 ? percent : undefined;
  }

  left(channel: number): number {
    const mask = this.setting('ILLUMINATION1_SIMULATIONMASK_LIGHTSOURCEID', channel);
    // Gives the factor that one effect leaves, or 1 if it is off or the channel's mask lacks its
    // bit. With the initial settings rain leaves 0.6 and a storm 0.2, together 0.12.
    const darkening = (bit: number, isDark: boolean, parameter: Parameter) =>
      isDark && (mask >> bit) & 1 ? 1 - this.setting(parameter) / 100 : 1;
    const rain = darkening(0, this.isOn('RAININGDAYS_DOW'), 'RAININGDAYS_DARKENING');
    const storm = darkening(2, this.isStorm(), 'THUNDERSTORM_DARKENING');
    // Acclimation applies to channels that have at least one of the three lowest mask bits.
    return rain * storm * (mask & 7 ? this.acclimation() : 1);
  }

  private playScenes(): void {
    const { device } = this;
    // Luminaires keep a scene's name beside the scene; -1 selects that code in the loop.
    const firstName = isLuminaire(device) ? -1 : device.code('DESCRIPTIONS_START') + FIRST_SCENE_NAME;
    for (let scene = 0; scene < device.count('LIGHTSCENE1_PERCENT'); scene++) {
      const { name = '', percents = [] } = SCENES[scene] ?? {};
      const bytes = Uint8Array.from({ length: 16 }, (_, channel) => percents[channel] ?? NOT_PART);
      device.set(device.code('LIGHTSCENE1_PERCENT', scene), bytes);
      device.set(firstName < 0 ? device.code('LIGHTSCENE1_DESCRIPTION', scene) : firstName + scene, name);
    }
    device.shared.onCommand(DEFS.SF_LIGHTSCENE, (on, scene) => {
      // Read when the scene starts, so a later change doesn't affect a running one. A timeout of 0
      // lets it last until the next command.
      const minutes = this.setting('LIGHTSCENES_TIMEOUT');
      this.scene = on ? scene : NO_SCENE;
      this.sceneEnds = minutes ? Date.now() + minutes * MINUTE : Infinity;
    });
    const minutesLeft = () => (this.sceneEnds < Infinity ? Math.floor((this.sceneEnds - Date.now()) / MINUTE) : 0);
    device.define(
      device.code('LIGHTSCENE_STATUS'),
      () => (this.isScene() ? (this.scene << 16) | minutesLeft() : NO_SCENE << 16) >>> 0,
      // For tests: its last minute reads 0.
      (word) => {
        // The signed shift turns 0xffff in the high word back into -1, which is no scene.
        this.scene = Number(word) >> 16;
        // The extra minute less a millisecond makes the rounded-down rest equal what was written:
        // after writing 5, it reads 5 for nearly a minute.
        this.sceneEnds = Date.now() + ((Number(word) & 0xffff) + 1) * MINUTE - 1;
      },
    );
  }

  private isScene(): boolean {
    return this.scene >= 0 && Date.now() < this.sceneEnds;
  }

  /** By hand, or by the clock on one of its days. */
  isStorm(): boolean {
    // Start and duration alternate from this code on. The end is exclusive: 870 with 10 minutes
    // covers 870 to 879.
    const first = this.device.code('THUNDERSTORM_START1');
    const word = (place: number) => Number(this.device.get(first + place));
    const plan = Array.from({ length: this.setting('THUNDERSTORM_COUNT') }, (_, i) => [word(2 * i), word(2 * i + 1)]);
    const now = this.setting('TIME');
    const isPlanned = plan.some(([start = 0, duration = 0]) => now >= start && now < start + duration);
    return Date.now() < this.stormEnds || (isPlanned && this.isOn('THUNDERSTORM_DOW'));
  }

  /** The first day of the year 2000 was a Saturday. */
  private isOn(weekdays: Parameter): boolean {
    // Day 0 gives bit 5, Saturday, so bit 0 is Monday.
    return ((this.setting(weekdays) >> ((this.setting('DATE') + 5) % 7)) & 1) === 1;
  }

  /** What stands for no date comes in 32 bits and is kept in 16. */
  private keepDates(): void {
    for (const parameter of ['ACCLIMATIONTIMER_STARTDATE', 'ACCLIMATIONTIMER_ENDDATE'] as const) {
      let date = UNSET;
      this.device.define(
        this.device.code(parameter),
        () => date,
        (written) => (date = Number(written) & UNSET),
      );
    }
  }

  private acclimation(): number {
    const [start, end] = [this.setting('ACCLIMATIONTIMER_STARTDATE'), this.setting('ACCLIMATIONTIMER_ENDDATE')];
    const today = this.setting('DATE');
    // The start day counts and the end day doesn't. Passing this check means that end is greater
    // than start, so the division below can't be by zero.
    if (start === UNSET || end === UNSET || today < start || today >= end) return 1;
    const percents = this.setting('ACCLIMATIONTIMER_PERCENTS');
    const [first, last] = [percents & 255, percents >> 8];
    // With 20 and 100 percent, halfway through the period gives 0.6.
    return (first + ((last - first) * (today - start)) / (end - start)) / 100;
  }

  /** Its phase goes from 0 through 50, when it is full, to 100. */
  private showMoon(): void {
    const phase = () => {
      const cycle = this.setting('MOON_DAYSOFMOONPHASE') / 1000;
      // Half a cycle is added so that the date of the full moon itself gives 50. The double
      // remainder below keeps the phase from turning negative for earlier dates.
      const days = this.setting('DATE') - this.setting('MOON_DATEOFFULLMOON') + cycle / 2;
      return Math.round((100 * (((days % cycle) + cycle) % cycle)) / cycle);
    };
    const brightness = () => {
      const [least, most] = [this.setting('MOON_MINBRIGHTNESS'), this.setting('MOON_MAXBRIGHTNESS')];
      // Rises evenly to the most at phase 50 and falls back to the least at 0 and 100; between 0
      // and 20, phase 25 gives 10.
      return Math.round(least + ((most - least) * (50 - Math.abs(50 - phase()))) / 50);
    };
    this.device.define(this.device.code('MOON_ACTPHASE'), phase);
    this.device.define(this.device.code('MOON_ACTBRIGHTNESS'), brightness);
  }

  /** What the device can't be told is as usual. */
  private setting(parameter: Parameter, index = 0): number {
    // Only null or undefined falls back, so a stored 0 stays 0.
    return Number(this.device.get(this.device.code(parameter, index)) ?? SETTINGS[parameter] ?? 0);
  }
}
