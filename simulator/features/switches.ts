/*
 * Runs the sockets: each channel keeps a function word in the device, and its state is worked out
 * afresh whenever a bank's states or currents are read. The hand comes first, then a maintenance,
 * then whatever the function word names, such as a timer, a light or a sensor. Banks pack the
 * channels into words, and manual mode lays a mask and the wanted states over them. Once a second
 * the channels that are on also count their operating time.
 */
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import type { DeviceState, Feature, Value } from '../device-types';
import { isLit } from './illumination';
import { isLevelOutputOn } from './level-controls';
import { socketInMaintenance } from './maintenances';
import { isLogicOn } from './prog-logic';
import { isSensorControlOn } from './sensors';
import { isTimerOn } from './timers';

const MOST_CHANNELS = 40;
/** Where the channels' names begin among the descriptions. */
const FIRST_NAME = 64;
const NAMES = ['Skimmer', 'Heater', 'Chiller', 'Wave pump', 'Main light', 'UV clarifier', 'Return pump'];
/** How long a channel can be switched by hand after the last sign of life. */
const MANUAL_MODE_DURATION = 5000;

/**
 * Bits 6 to 10 hold the index and those from 11 on the group; bit 0, the inversion, stays clear.
 * Index 2 adds 128.
 */
const functionWord = (group: number, index = 0) => (group << 11) | (index << 6);

/** What the first channels follow; the others aren't used. */
const FUNCTIONS: Record<number, number> = {
  0: functionWord(DEFS.SPF_CLOCKTIMER, 0),
  1: functionWord(DEFS.SPF_SENSORCONTROLUP, 0),
  3: functionWord(DEFS.SPF_CLOCKTIMER, 2),
  4: functionWord(DEFS.SPF_ILLUMINATION, 0),
  6: functionWord(DEFS.SPF_PERMANENT),
};

/** Sockets that follow timers, sensors and the hand of whoever switches them. */
export const switches: Feature = (device) => {
  const places = device.count('SWITCHPLUG1_FUNCTION');
  const bankCount = device.count('SP_STATE');
  const channelsInBank = places / bankCount;
  const channels = Array.from({ length: places }, (_, index) => new Channel(device, index));
  device.set(device.code('GETSWITCHCOUNT'), Math.min(MOST_CHANNELS, places));

  // A bit in the mask puts its channel under the hand, and the same bit in the states says what
  // the hand wants. Clearing the masks is enough to end it, as a state without its mask bit is
  // ignored.
  const masks = new Array<number>(bankCount).fill(0);
  const states = new Array<number>(bankCount).fill(0);
  // What was switched by hand is not taken up again.
  const isManual = device.shared.onMode(DEFS.OPMODE_SPMANUOVERRIDE, MANUAL_MODE_DURATION, () => masks.fill(0));

  const isOn = (channel: Channel) => {
    // With 16 channels to a bank, channel 18 is bit 2 of bank 1.
    const [bank, bit] = [Math.floor(channel.index / channelsInBank), channel.index % channelsInBank];
    if (isManual() && (masks[bank]! >> bit) & 1) return ((states[bank]! >> bit) & 1) === 1;
    return socketInMaintenance(device, channel.index) ?? channel.isOn();
  };
  for (let bank = 0; bank < bankCount; bank++) {
    const ownChannels = channels.slice(bank * channelsInBank, (bank + 1) * channelsInBank);
    // Outside manual mode both words are accepted without effect.
    const writeTo = (words: number[]) => (written: Value) => {
      if (isManual()) words[bank] = Number(written);
    };
    // Reading gives the effective states, while writing stores only the wanted ones, so a written
    // bit shows up only where the mask has it too.
    device.define(
      device.code('SP_STATE', bank),
      () => ownChannels.reduce((word, channel, bit) => word | (isOn(channel) ? 1 << bit : 0), 0),
      writeTo(states),
    );
    device.define(device.code('SP_MANU', bank), () => (isManual() ? masks[bank] : 0), writeTo(masks));
    device.define(device.code('SP_CURRENT_HIGHRES', bank), () => {
      // Two bytes a channel, low byte first; channels that are off stay 0. Channel 3 reports 180
      // mA as 180 and 0.
      const currents = new Uint8Array(2 * channelsInBank);
      ownChannels.forEach((channel, i) => {
        if (isOn(channel)) new DataView(currents.buffer).setUint16(2 * i, channel.milliamperes, true);
      });
      return currents;
    });
  }
  device.everySecond(() => channels.filter(isOn).forEach((channel) => channel.countSecond()));
};

class Channel {
  readonly milliamperes: number;
  private seconds = 0;
  /**
   * The last answer of the sensor control, handed back to it at the next evaluation; undefined
   * before the first.
   */
  private controlIsOn?: boolean;

  constructor(
    private readonly device: DeviceState,
    readonly index: number,
  ) {
    this.milliamperes = 150 + 10 * index;
    device.set(device.code('SWITCHPLUG1_FUNCTION', index), FUNCTIONS[index] ?? functionWord(DEFS.SPF_NOTUSED));
    const firstDescription = device.code('DESCRIPTIONS_START');
    if (firstDescription >= 0 && NAMES[index]) device.set(firstDescription + FIRST_NAME + index, NAMES[index]);
  }

  /** What the channel's function makes of it. */
  isOn(): boolean {
    const word = Number(this.device.get(this.device.code('SWITCHPLUG1_FUNCTION', this.index)));
    const isInverse = (word & 1) === 1;
    // The inequality works as an exclusive or: a function that is off, with the inversion set,
    // gives on.
    return this.follow(word >> 11, (word >> 6) & 31) !== isInverse;
  }

  /** The operating hours are counted in minutes. */
  countSecond(): void {
    const code = this.device.code('SP1_OHM', this.index);
    // Sixty seconds of being on make a minute, even with breaks between them. A negative code
    // means there is no counter to raise.
    if (++this.seconds % 60 === 0 && code >= 0) this.device.set(code, Number(this.device.get(code)) + 1);
  }

  private follow(group: number, resource: number): boolean {
    switch (group) {
      case DEFS.SPF_PERMANENT:
        return true;
      case DEFS.SPF_CLOCKTIMER:
        return isTimerOn(this.device, resource);
      case DEFS.SPF_ILLUMINATION:
        return isLit(this.device, resource);
      case DEFS.SPF_PROGLOGIC:
        return isLogicOn(this.device, resource);
      case DEFS.SPF_WATERFILL:
      case DEFS.SPF_WATERDRAIN:
      case DEFS.SPF_WATERFILLAWCONLY:
      case DEFS.SPF_WATERFILLATOONLY:
      case DEFS.SPF_AWC_611:
        return isLevelOutputOn(this.device, group, resource);
      default:
        this.controlIsOn = isSensorControlOn(this.device, group, resource, this.controlIsOn);
        return this.controlIsOn ?? false;
    }
  }
}
