import { BootLoader, type Flash, isRunning } from '../boot-loader';
import type { DeviceState, Feature, Value } from '../device-types';
import { pumpController } from '../pump-controller';
import { smsModule } from '../sms-module';
import { touchDisplay } from '../touch-display';

/** A device on the device bus of a controller or doser, by what its master tells and passes on. */
export interface BusDevice {
  serialNumber: number;
  address: number;
  /** One of the bus-device types. */
  type: number;
  firmwareVersion: number;
  /** Its parameters, by their numbers inside the bus device. */
  standardCodes?: Record<number, Value>;
  specialCodes?: Record<number, Value>;
  /** Milliseconds that it takes for a code. */
  duration?: number;
  /** Takes what is written without a word. */
  isSilentlyTaking?: boolean;
  /** Codes, by the numbers of its master, that it refuses, and those to which it never says a word. */
  refuse?: number[];
  mute?: number[];
  /** What it has taken. */
  writes?: { code: number; value: Value }[];
  /** What was written into it in place of what it came with. */
  flash?: Flash;
}

/** What a test does to the bus. */
interface Trouble {
  /** Serial numbers of devices that don't hang on it at present. */
  unplugged: number[];
  /** What is wrong with an answer of the boot loaders, by its number from 1: milliseconds late, or other bytes. */
  answers: Record<number, { late?: number; bytes?: number[] }>;
}

/** What devices do by themselves, by their types. The others keep what is written to them. */
const DOINGS: Readonly<Record<number, (device: BusDevice, master: DeviceState) => void>> = {
  4: smsModule,
  5: pumpController,
  6: touchDisplay,
};

const CODE_DURATION = 500;
/** A search takes so many milliseconds until all are found. */
const SEARCH_DURATION = 2700;
/** Makes the master pass everything on, until the link was silent for so many milliseconds. */
const TRANSPARENT = 10;
const LONGEST_SILENCE = 13_000;
const BOOT_LOADER_DURATION = 5;

/** A device bus. Its devices can be changed at any time. */
export class DeviceBus {
  /** Those that are assigned to the master. One at a time can be reached through its windows. */
  devices: BusDevice[];
  private selected = 0;
  private search: { since: number; found: { device: BusDevice; isChosen: boolean }[] } = { since: 0, found: [] };
  private selectedFound = 0;
  readonly trouble: Trouble = { unplugged: [], answers: {} };
  private bootLoaders: BootLoader[] = [];
  private passedOnAt = -Infinity;
  answerCount = 0;

  /** `others` are found on the bus too. */
  constructor(
    devices: BusDevice[],
    private readonly others: BusDevice[] = [],
  ) {
    this.devices = devices;
  }

  /** Its devices start anew, with what they have got by then. */
  startAnew(): void {
    this.bootLoaders = this.attached.map((device) => new BootLoader(device));
  }

  /** Makes a device the master of the bus. */
  readonly feature: Feature = (master) => {
    for (const device of this.devices) DOINGS[device.type]?.(device, master);
    master.define(master.code('MXB_GETDEVICECOUNT'), () => this.devices.length);
    master.define(
      master.code('MXB_CURRENTDEVICEINDEX'),
      () => this.selected,
      (index) => (this.selected = Number(index)),
    );
    master.define(master.code('MXB_GETDEVICEINFO'), () => this.current && info(this.current));
    master.define(
      master.code('MXB_SYSTEMRESET'),
      () => 0,
      () => (this.selected = 0),
    );
    this.openWindow(master, 'MXB_STANDARDCODES', 'standardCodes');
    this.openWindow(master, 'MXB_SPECIALCODES', 'specialCodes');
    this.letSearch(master);
    this.letProgram(master);
  };

  /** Whatever hangs on the bus, assigned or not. */
  private get attached(): BusDevice[] {
    const others = this.others.filter((device) => !this.devices.includes(device));
    return [...this.devices, ...others].filter(({ serialNumber }) => !this.trouble.unplugged.includes(serialNumber));
  }

  private get current(): BusDevice | undefined {
    return this.devices[this.selected];
  }

  /** As far as the search has come. */
  private get found() {
    const { since, found } = this.search;
    return found.slice(0, Math.floor(((Date.now() - since) / SEARCH_DURATION) * found.length));
  }

  private letSearch(master: DeviceState): void {
    master.define(
      master.code('MXB_FINDDEVICES'),
      () => this.found.length,
      () => {
        const running = this.attached.filter(isRunning);
        const found = running.map((device) => ({ device, isChosen: this.devices.includes(device) }));
        this.search = { since: Date.now(), found };
      },
    );
    master.define(
      master.code('MXB_CURRENTFOUNDDEVICEINDEX'),
      () => this.selectedFound,
      (index) => (this.selectedFound = Number(index)),
    );
    master.define(master.code('MXB_FOUNDDEVICESERIAL'), () => this.found[this.selectedFound]?.device.serialNumber);
    master.define(
      master.code('MXB_FOUNDDEVICESELECT'),
      () => this.found[this.selectedFound] && Number(this.found[this.selectedFound]!.isChosen),
      (isChosen) => (this.found[this.selectedFound]!.isChosen = isChosen === 1),
    );
    master.define(
      master.code('MXB_ASSIGNDEVICES'),
      () => 0,
      () => (this.devices = this.found.filter(({ isChosen }) => isChosen).map(({ device }) => device)),
    );
  }

  /** What is sent reaches the boot loaders of all that hang on the bus. */
  private letProgram(master: DeviceState): void {
    master.define(
      master.code('CANTRANSPARENTMODE'),
      () => 0,
      (mode) => {
        if ((Number(mode) & 255) !== TRANSPARENT) return;
        this.startAnew();
        this.passedOnAt = Date.now();
      },
    );
    master.passOn((bytes, answer) => {
      if (Date.now() - this.passedOnAt >= LONGEST_SILENCE) return false;
      this.passedOnAt = Date.now();
      const [usual] = this.bootLoaders.map((loader) => loader.receive(bytes)).filter((one) => one !== undefined);
      if (!usual) return true;
      const { late = 0, bytes: sent = usual } = this.trouble.answers[++this.answerCount] ?? {};
      setTimeout(() => answer(new Uint8Array(sent)), BOOT_LOADER_DURATION + late);
      return true;
    });
    master.report(
      'bus',
      () => ({ ...this.trouble, answerCount: this.answerCount, flashes: this.attached.map(flashOf) }),
      (trouble) => Object.assign(this.trouble, trouble),
    );
  }

  private openWindow(
    master: DeviceState,
    name: 'MXB_STANDARDCODES' | 'MXB_SPECIALCODES',
    kind: 'standardCodes' | 'specialCodes',
  ): void {
    const first = master.code(`${name}_START`);
    master.defineRange(first, master.code(`${name}_END`), {
      read: (code) => (this.current?.refuse?.includes(code) ? undefined : this.current?.[kind]?.[code - first]),
      write: (value, code) => {
        this.current![kind]![code - first] = value;
        (this.current!.writes ??= []).push({ code, value });
      },
      duration: () => this.current?.duration ?? CODE_DURATION,
      isMute: (code) => !!this.current?.mute?.includes(code),
      isSilentlyTaking: () => !!this.current?.isSilentlyTaking,
    });
  }
}

/** Lets the device be the master of a bus of its own, with devices like these. */
export const busDevices =
  (devices: readonly BusDevice[], others: readonly BusDevice[] = []): Feature =>
  (master) =>
    new DeviceBus(structuredClone([...devices]), structuredClone([...others])).feature(master);

const flashOf = ({ serialNumber, flash = new Map() }: BusDevice) => ({ serialNumber, flash: [...flash] });

function info({ serialNumber, address, type, firmwareVersion }: BusDevice): Uint8Array {
  const bytes = new DataView(new ArrayBuffer(9));
  bytes.setUint32(0, serialNumber, true);
  bytes.setUint8(4, address & 255);
  bytes.setUint8(5, type);
  bytes.setUint16(6, firmwareVersion, true);
  bytes.setUint8(8, address >> 8);
  return new Uint8Array(bytes.buffer);
}
