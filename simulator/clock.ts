import type { DeviceState } from './device-types';

const MINUTE = 60_000;
const DAY = 24 * 60;

/** The device's clock: this machine's local time, moved by whoever writes another date or time. */
export class Clock {
  /** Minutes ahead of this machine's clock. */
  offset = 0;

  constructor(device: DeviceState) {
    const days = () => Math.floor(this.minutes() / DAY);
    const timeOfDay = () => this.minutes() % DAY;
    device.define(device.code('DATE'), days, (written) => (this.offset += (Number(written) - days()) * DAY));
    device.define(device.code('TIME'), timeOfDay, (written) => (this.offset += Number(written) - timeOfDay()));
  }

  /** The wall clock's minutes since the start of the year 2000. */
  private minutes(): number {
    const now = new Date();
    const wallClock = now.getTime() - now.getTimezoneOffset() * MINUTE;
    return Math.floor((wallClock - Date.UTC(2000, 0, 1)) / MINUTE) + this.offset;
  }
}
