import type { DeviceState } from './device-types';

const MINUTE = 60_000;
const DAY = 24 * 60;

/** The device's clock: this machine's local time, moved by whoever writes another date or time. */
export class Clock {
  /** Minutes ahead of this machine's clock. */
  offset = 0;

  constructor(device: DeviceState) {
    // Newer devices tell how far their time is ahead of UTC, older ones their time zone.
    const hours = Math.round(-new Date().getTimezoneOffset() / 60);
    device.set(device.code('REALTIMEINCLUDEHOUROFFSET'), hours);
    device.set(device.code('TIMEZONE'), hours);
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
