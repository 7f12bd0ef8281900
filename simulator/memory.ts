import type { DeviceState, Value } from './device-types';

interface Entry {
  read: () => Value;
  write?: (value: Value) => void;
}

/** The codes of one device with their values. */
export class Memory implements DeviceState {
  private readonly entries = new Map<number, Entry>();
  private readonly timers: ReturnType<typeof setInterval>[] = [];

  get(code: number): Value | undefined {
    return this.entries.get(code)?.read();
  }

  set(code: number, value: Value): void {
    const entry = this.entries.get(code);
    if (entry?.write) entry.write(value);
    else this.define(code, ...stored(value));
  }

  define(code: number, read: () => Value, write?: (value: Value) => void): void {
    this.entries.set(code, { read, write });
  }

  isWritable(code: number): boolean {
    return this.entries.get(code)?.write !== undefined;
  }

  everySecond(action: () => void): void {
    this.timers.push(setInterval(action, 1000));
  }

  stop(): void {
    this.timers.forEach(clearInterval);
  }
}

function stored(value: Value): [() => Value, (value: Value) => void] {
  return [() => value, (written) => (value = written)];
}
