import { START } from './firmware-file';

/** What a device runs, by the address of each record of its firmware file. */
export type Flash = Map<number, number[]>;

interface Programmed {
  firmwareVersion: number;
  /** Absent: it runs what it came with. */
  flash?: Flash;
}

const letter = (text: string): number => text.charCodeAt(0);
const [ACCESS, ERASE, BLANK, RESET] = [letter('A'), letter('E'), letter('B'), letter('R')];
const WRITTEN = [letter('F'), letter('W')];
const REFUSED = [0];

/** It stays in its boot loader until it has a whole firmware. */
export const isRunning = ({ flash }: Programmed): boolean => !flash || flash.has(START);

/** The boot loader of a device on a controller's bus, which writes new firmware into it. */
export class BootLoader {
  private isOpen = false;

  constructor(private readonly device: Programmed) {}

  /** What it answers to a frame; nothing to one that it doesn't understand, and to a reset. */
  receive([command = 0, ...frame]: Uint8Array | number[]): number[] | undefined {
    const [count = 0, ...rest] = frame;
    if (count !== rest.length || frame.reduce((sum, byte) => sum + byte, 0) % 256 !== 255) return undefined;
    if (command < 10) return this.write(command, rest.slice(0, -1));
    const [sector = 0, , value = 0] = rest;
    switch (command) {
      case ACCESS:
        this.isOpen = value === 0xf0;
        return [ACCESS];
      case ERASE:
        return this.erase(sector);
      case BLANK:
        return this.recordsOf(sector).length ? REFUSED : [BLANK];
      case RESET:
        this.isOpen = false;
        return undefined;
      default:
        return undefined;
    }
  }

  private erase(sector: number): number[] {
    if (!this.isOpen) return REFUSED;
    this.device.flash ??= new Map([[START, []]]);
    for (const address of this.recordsOf(sector)) this.device.flash.delete(address);
    return [sector];
  }

  /** Written once more, the same changes nothing; anything else needs an erased place. */
  private write(type: number, bytes: number[]): number[] {
    const addressLength = { 2: 3, 8: 3, 3: 4, 7: 4 }[type] ?? 2;
    const address = bytes.slice(0, addressLength).reduce((value, byte) => 256 * value + byte, 0);
    const data = bytes.slice(addressLength);
    const { flash = new Map<number, number[]>() } = this.device;
    const isData = type >= 1 && type <= 3;
    const held = isData ? flash.get(address) : undefined;
    if (!this.isOpen || (held && `${held}` !== `${data}`)) return REFUSED;
    if (isData) flash.set(address, data);
    if (type === 2 && address === START) this.device.firmwareVersion = data[2]! + 256 * data[3]!;
    return WRITTEN;
  }

  private recordsOf(sector: number): number[] {
    return [...(this.device.flash?.keys() ?? [])].filter((address) => address >> 16 === sector);
  }
}
