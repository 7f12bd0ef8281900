import type { DeviceState } from './device-types';

const MINUTE = 60_000;
const DAY = 24 * 60;
/** How long a device takes to get the time once it is to set its clock by itself. */
const TIME_ARRIVES = 2000;

/** The device's clock: this machine's local time, moved by whoever writes another date or time, or by its time source. */
export class Clock {
  private moved = 0;
  private source = 0;
  private timeArrives = 0;

  constructor(private readonly device: DeviceState) {
    device.set(device.code('TIMEZONE'), Math.round(machineOffset() / 60));
    device.define(
      device.code('AUTOTIMESETSOURCE'),
      () => this.source,
      (source) => {
        // What the source has made of the clock stays.
        this.moved = this.offset;
        this.source = Number(source);
        this.timeArrives = Date.now() + TIME_ARRIVES;
      },
    );
    // Newer devices tell how far their time is ahead of UTC, older ones their time zone.
    device.define(device.code('REALTIMEINCLUDEHOUROFFSET'), () =>
      this.isAutomatic() ? this.hoursFromUtc() : Math.round(machineOffset() / 60),
    );
    const days = () => Math.floor(this.minutes() / DAY);
    const timeOfDay = () => this.minutes() % DAY;
    device.define(device.code('DATE'), days, (written) => this.move((Number(written) - days()) * DAY));
    device.define(device.code('TIME'), timeOfDay, (written) => this.move(Number(written) - timeOfDay()));
  }

  /** Minutes ahead of this machine's clock. */
  get offset(): number {
    return this.isAutomatic() ? this.hoursFromUtc() * 60 - machineOffset() : this.moved;
  }
  set offset(minutes: number) {
    this.moved = minutes;
  }

  /** Nobody else sets a clock that has a source. */
  private move(minutes: number): void {
    if (!this.source) this.moved += minutes;
  }

  private isAutomatic(): boolean {
    return this.source > 0 && Date.now() >= this.timeArrives;
  }

  private hoursFromUtc(): number {
    const value = (parameter: 'TIMEZONE' | 'MESMESZ_CHANGE') =>
      Number(this.device.get(this.device.code(parameter)) ?? 0);
    return value('TIMEZONE') + (value('MESMESZ_CHANGE') && isSummerInEurope() ? 1 : 0);
  }

  /** The wall clock's minutes since the start of the year 2000. */
  private minutes(): number {
    return Math.floor((Date.now() - Date.UTC(2000, 0, 1)) / MINUTE) + machineOffset() + this.offset;
  }
}

/** Minutes ahead of UTC. */
const machineOffset = (): number => -new Date().getTimezoneOffset();

const isSummerInEurope = (): boolean =>
  new Date().toLocaleString('en', { timeZone: 'Europe/Berlin', timeZoneName: 'longOffset' }).endsWith('+02:00');
