import { fileAt } from './catalogue';
import type { DeviceState, Faults, WebReply, WebRequest } from './device-types';
import { versionIn } from './firmware-file';

/** What the module tells of the update. */
enum Code {
  IDLE = 0,
  TRANSFER = 100,
  TRANSFERRED = 199,
  DOWNLOAD_MODE = 200,
  ERASE = 300,
  WRITE = 400,
  WRITTEN = 499,
  WEB_CONTENT = 599,
  FINISHED = 900,
  NO_FILE = 910,
  BAD_FILE = 911,
}

type Phase = readonly [code: Code, milliseconds: number];

const INSTALLATION: readonly Phase[] = [
  [Code.DOWNLOAD_MODE, 2000],
  [Code.ERASE, 4000],
  [Code.WRITE, 10_000],
  [Code.WRITTEN, 1000],
];
/** Some modules go on to their own web content. */
const MORE: readonly Phase[] = [
  [Code.WEB_CONTENT, 1000],
  [Code.FINISHED, 0],
];

/** What a test can say about it. */
interface Changes {
  code?: number;
  /** It stays at this code, until it is told to end. */
  stopAt?: number;
  /** After the device's firmware it changes its web content too. */
  goesOn?: boolean;
  powerCut?: boolean;
}

/** The module gives the device that it is built into a new firmware, which it fetches or is handed. */
export class HostUpdate {
  code: number = Code.IDLE;
  /** Its old firmware is gone and the new one isn't there yet: the device does nothing and knows of nothing. */
  isErased = false;
  private file?: string;
  private stopAt?: number;
  private goesOn = false;
  private phase?: NodeJS.Timeout;

  /** What it answers to administrators, by the path. */
  readonly answers: Record<string, (request: WebRequest) => WebReply> = {
    'hfu/download.mhx': ({ body }) => this.receive(fileAt(partOf(body, 'Url') ?? '')?.toString()),
    'hfu/firmware.mhx': ({ body }) => this.receive(partOf(body, '')),
    'hfu/begin': () => {
      if (this.code !== Code.TRANSFERRED) return 409;
      this.run(this.goesOn ? [...INSTALLATION, ...MORE] : INSTALLATION);
      return 'OK';
    },
    'hfu/end': () => {
      this.stop();
      return 'OK';
    },
  };

  constructor(
    private readonly device: DeviceState,
    private readonly faults: Faults,
  ) {
    device.report(
      'hostUpdate',
      () => ({ code: this.code, isErased: this.isErased }),
      (changes) => this.change(changes),
    );
  }

  private change({ powerCut, ...changes }: Changes): void {
    Object.assign(this, changes);
    if (!powerCut) return;
    this.stop();
    this.device.restartNetwork();
  }

  private stop(): void {
    clearTimeout(this.phase);
    this.code = Code.IDLE;
    this.file = undefined;
  }

  private receive(file?: string): WebReply {
    this.stop();
    this.file = file;
    const isWhole = file !== undefined && versionIn(file) !== undefined;
    const result = isWhole ? Code.TRANSFERRED : file === undefined ? Code.NO_FILE : Code.BAD_FILE;
    this.run([
      [Code.TRANSFER, 4000],
      [result, 0],
    ]);
    return 'OK';
  }

  private run([phase, ...others]: readonly Phase[]): void {
    if (!phase) return;
    const [code, duration] = phase;
    this.enter(code);
    if (code !== this.stopAt) this.phase = setTimeout(() => this.run(others), duration).unref();
  }

  private enter(code: Code): void {
    this.code = code;
    if (code === Code.ERASE) this.isErased = this.faults.silent = true;
    if (code !== Code.WRITTEN) return;
    this.isErased = this.faults.silent = false;
    this.device.set(this.device.code('FIRMWAREVERSION'), versionIn(this.file!)!);
  }
}

/** The content of one part of a form. */
function partOf(form: Buffer, name: string): string | undefined {
  const part = new RegExp(`name="${name}"(?:;.*)?\\r\\n(?:.+\\r\\n)*\\r\\n([^]*?)\\r\\n--`);
  return part.exec(form.toString('latin1'))?.[1];
}
