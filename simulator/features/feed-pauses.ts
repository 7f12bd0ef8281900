import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import type { DeviceState, Feature } from '../device-types';
import { whenTimerStarts } from './timers';

const MINUTE = 60_000;
const FIRST_NAME = 140;

/** How long each of them takes, and its mode: with the filter off, begun by the fifth timer, begun by the first feeder. */
const PAUSES = [
  { duration: 10, mode: DEFS.FEEDPAUSE_FILTER, name: 'Morning' },
  { duration: 15, mode: DEFS.FEEDPAUSE_ACTIVATEDBYTIMER | (4 << 8), name: 'Frozen food' },
  { duration: 5, mode: DEFS.FEEDPAUSE_ACTIVATEDBYFEEDER, name: '' },
  { duration: 0, mode: 0, name: '' },
];

/** Pauses of pumps and filters, which begin by a command, their timer or their feeder and end by themselves. */
export const feedPauses: Feature = (device) => {
  const pauses = PAUSES.map((pause, index) => new Pause(device, pause, index));
  device.set(device.code('GETFEEDPAUSECOUNT'), pauses.length);
  device.define(device.code('FEEDPAUSE_ACTIVITYSTATE'), () =>
    pauses.reduce((word, pause, index) => (pause.isRunning() ? word | (1 << index) : word), 0),
  );
  device.shared.onCommand(DEFS.SF_FEEDPAUSE, (on, index) => pauses[index]?.run(on === 1));
  device.everySecond(() => pauses.forEach((pause) => pause.followFeeder()));
};

class Pause {
  private end = 0;
  private food = 0;

  constructor(
    private readonly device: DeviceState,
    { duration, mode, name }: (typeof PAUSES)[number],
    private readonly index: number,
  ) {
    device.set(device.code('FEEDPAUSE1_DURATION', index), duration);
    device.set(device.code('FEEDPAUSE1_MODE', index), mode);
    whenTimerStarts(device, device.code('FEEDPAUSE1_MODE', index), () => this.run(true));
    const firstName = device.code('DESCRIPTIONS_START');
    if (firstName >= 0) device.set(firstName + FIRST_NAME + index, name);
  }

  isRunning(): boolean {
    return Date.now() < this.end;
  }

  run(on: boolean): void {
    const minutes = Number(this.device.get(this.device.code('FEEDPAUSE1_DURATION', this.index)));
    this.end = on ? Date.now() + minutes * MINUTE : 0;
  }

  /** Food becomes less only when it is given. */
  followFeeder(): void {
    const mode = Number(this.device.get(this.device.code('FEEDPAUSE1_MODE', this.index)));
    const feeder = (mode & DEFS.FEEDPAUSE_FEEDERMASK) >> 4;
    const food = Number(this.device.get(this.device.code('FEEDER1_FILLINGLEVEL', feeder)) ?? 0);
    if (mode & DEFS.FEEDPAUSE_ACTIVATEDBYFEEDER && food < this.food) this.run(true);
    this.food = food;
  }
}
