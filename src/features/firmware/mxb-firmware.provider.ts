import type { DeviceFirmware, FirmwareCatalogue } from '@app/services/firmware-catalogue';
import {
  QUARVDEVICE_CONNECTIONTYPE_TCP_10001,
  QUARVDEVICE_CONNECTIONTYPE_WS_MYQUARVRELAY,
} from '@core/link/connection-types';
import { makeSelect } from '@core/link/swm-bus';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { CONSTANTS } from '@core/model/constants';
import { supports } from '@core/model/limits/supports';
import { MXBDeviceInfo } from '@core/model/mxb-device-info';
import { PRODUCT_IDS } from '@core/model/product-ids';
import type { QuarvDevice } from '@core/model/quarv-device';
import {
  debounceTime,
  filter,
  first,
  firstValueFrom,
  map,
  type Observable,
  of,
  scan,
  startWith,
  Subscription,
  timeout,
  timer,
} from 'rxjs';
import { type Firmware, isStart, sumOf } from './firmware-records';

/** Hears which part of the installation has come how far, in percent. */
export type ToldProgress = (state: 'ERASE_FLASH' | 'UPLOAD_FILE', progress: number) => void;

const LONGEST_ANSWER = 3000;
const MOST_TRIES = 3;
const QUIET = 500;
const LONGEST_NOISE = 10_000;
/** So many milliseconds after the last byte the controller answers by itself again. */
const TRANSPARENT_MODE_SILENCE = 13_000;

/** The low byte makes the controller pass on what it gets. */
const TRANSPARENT_MODE = 10;
/** Which of its two buses an Outdoor leaves out then, in the next byte. */
enum UnusedBus {
  NONE = 0,
  DISPLAY = 1,
  OUTER = 2,
}

const letter = (text: string): number => text.charCodeAt(0);
const [ACCESS, ERASE, BLANK, RESET] = [letter('A'), letter('E'), letter('B'), letter('R')];
const WRITTEN = [letter('F'), letter('W')];
const ALL_SECTORS = 0xf0;
const SECTORS = [255, 254, 253, 252];

export const isOutdoor = ({ productId }: QuarvDevice): boolean => productId === PRODUCT_IDS.PRODUCTID_MEDRIX_3_OUTDOOR;

/** The newest firmware for a type of device on the bus, if it can be downloaded. */
export function newestFirmware({ QuarvDevice }: FirmwareCatalogue, type: number): DeviceFirmware | undefined {
  const newest = QuarvDevice.find(({ MxbDeviceType }) => MxbDeviceType.includes(type));
  // The catalogue also has types whose files fit no device.
  return newest?.DownloadUrl.length && MXBDeviceInfo.hasFirmwareFiles(type) ? newest : undefined;
}

/**
 * Writes a firmware into the device on the controller's bus. The controller passes on every byte then: the app speaks with the
 * device's boot loader, and nothing else may use the link until `resetConnection`.
 */
export class QuarvDeviceProviderMXBFirmware {
  private readonly socket;
  private readonly connectionType;
  /** What arrives, until the controller is left. */
  private readonly answers: Observable<Uint8Array>;
  /** Keeps the link open and for the update alone. */
  private readonly listening = new Subscription();
  private readonly lease = new Subscription();
  private lastCodeSent = -Infinity;
  private updating?: Promise<void>;
  private resetting?: Promise<void>;

  /** `isBuiltIn`: it goes into the display that is part of an Outdoor. */
  constructor(
    private readonly device: QuarvDevice,
    private readonly firmware: Firmware,
    private readonly isBuiltIn = false,
  ) {
    this.socket = device.socket;
    this.connectionType = device.socket.getConnectionType();
    this.answers = device.socket.messagesPhysicalSocket.pipe(device.untilDestroyed());
  }

  /** Whether the controller can pass on a firmware, and is reached without the cloud. */
  static mxbFirmwareUpdateSupported({ family, firmwareVersion, wifiFirmwareVersion, socket }: QuarvDevice): boolean {
    const isNewEnough = (version: number | undefined, what: 'minFirmware' | 'minWifiFirmware') =>
      supports({ family, firmwareVersion: version }, 'systemRequirements', `${what}_MXBFirmwareUpdate`);
    return (
      socket.getConnectionType() !== QUARVDEVICE_CONNECTIONTYPE_WS_MYQUARVRELAY &&
      isNewEnough(firmwareVersion, 'minFirmware') &&
      (!wifiFirmwareVersion || isNewEnough(wifiFirmwareVersion, 'minWifiFirmware'))
    );
  }

  /** Fails at the first step that the device doesn't confirm. Whatever has come of it, `resetConnection` has to follow. */
  update(told: ToldProgress): Promise<void> {
    return (this.updating = this.run(told));
  }

  /**
   * Once the update is over, waits until the controller answers by itself again, and speaks with it as before. Ends also when it
   * stays silent.
   */
  resetConnection(): Promise<void> {
    return (this.resetting ??= this.reset());
  }

  private async run(told: ToldProgress): Promise<void> {
    told('ERASE_FLASH', 0);
    await this.prepareUpdate();
    await this.eraseFlash((progress) => told('ERASE_FLASH', progress));
    told('UPLOAD_FILE', 0);
    await this.uploadFile((progress) => told('UPLOAD_FILE', progress));
    await this.completeUpdate();
  }

  private async reset(): Promise<void> {
    await this.updating?.catch(() => undefined);
    const rest = this.lastCodeSent + TRANSPARENT_MODE_SILENCE - Date.now();
    const isStillHere = timer(Math.max(0, rest)).pipe(
      map(() => true),
      this.device.untilDestroyed(),
    );
    if (await firstValueFrom(isStillHere, { defaultValue: false })) {
      // Else the link would stay the same, which may be a dead one.
      this.listening.unsubscribe();
      this.socket.reconnectCommunicationProtocolBus(this.connectionType);
      await this.isHeard().catch(() => undefined);
    }
    this.lease.unsubscribe();
  }

  private async prepareUpdate(): Promise<void> {
    const { device, socket } = this;
    this.listening.add(this.answers.subscribe());
    this.lease.add(this.listening);
    this.lease.add(socket.scheduler.holdBus());
    this.lease.add(() => socket.isLent$.next(false));
    socket.isLent$.next(true);
    if (this.connectionType !== QUARVDEVICE_CONNECTIONTYPE_TCP_10001)
      socket.reconnectCommunicationProtocolBus(QUARVDEVICE_CONNECTIONTYPE_TCP_10001);
    await this.isHeard();

    const reset = device.command(codeOfParameter(device.family, 'MXB_RESET'), 0, 'repeat');
    await firstValueFrom(reset.pipe(timeout(CONSTANTS.CONNECT_TIMEOUT_DELAY)));
    // Any further request would reach the boot loader in place of the controller. So the last one goes out by itself, and once:
    // whether it was taken shows by who answers next.
    socket.stopBusAndScheduler();
    await this.quiet();
    const code = codeOfParameter(device.family, 'CANTRANSPARENTMODE');
    this.send(makeSelect(code, TRANSPARENT_MODE | (this.unusedBus() << 8), socket.appAddress));
    await this.quiet();
    await this.setSectorAccess(ALL_SECTORS);
  }

  private unusedBus(): UnusedBus {
    if (!isOutdoor(this.device)) return UnusedBus.NONE;
    return this.isBuiltIn ? UnusedBus.OUTER : UnusedBus.DISPLAY;
  }

  private async eraseFlash(told: (progress: number) => void): Promise<void> {
    const steps = SECTORS.flatMap((sector) => [
      { frame: commandFrame(ERASE, [sector, 0], 0), answer: sector },
      { frame: commandFrame(BLANK, [sector, 0], 0), answer: BLANK },
    ]);
    for (const [i, { frame, answer }] of steps.entries()) {
      await this.exchange('eraseFlash', frame, [answer]);
      told((100 * (i + 1)) / steps.length);
    }
  }

  private async uploadFile(told: (progress: number) => void): Promise<void> {
    const records = this.firmware.records.filter(({ RecordType }) => RecordType !== 0);
    const start = records.find(isStart);
    // So a half-written device stays in its boot loader.
    const inOrder = [...records.filter((record) => record !== start), ...(start ? [start] : [])];
    for (const [i, { buffer }] of inOrder.entries()) {
      await this.exchange('uploadFile', buffer, WRITTEN);
      told((100 * (i + 1)) / inOrder.length);
    }
  }

  private async completeUpdate(): Promise<void> {
    await this.setSectorAccess(0);
    this.send(commandFrame(RESET, [0, 0], 0));
  }

  private setSectorAccess(sectors: number): Promise<void> {
    return this.exchange('setSectorAccess', commandFrame(ACCESS, [0, 0], sectors), [ACCESS]);
  }

  /** Sends a frame until it is answered as it should be. */
  private async exchange(step: string, frame: Uint8Array, expected: readonly number[]): Promise<void> {
    for (let tries = 1; tries <= MOST_TRIES; tries++) {
      const isRight = await this.ask(frame, expected);
      // A late answer would pass for that to the next frame.
      if (!isRight || tries > 1) await this.quiet();
      if (isRight) return;
    }
    throw new Error(`QuarvDeviceProviderMXBFirmware.${step}(): Incorrect response`);
  }

  /** Listens before it sends: the answer may come in the same turn. It may also come in pieces. */
  private ask(frame: Uint8Array, expected: readonly number[]): Promise<boolean> {
    const answer = this.answers.pipe(
      scan((bytes: number[], chunk) => [...bytes, ...chunk], []),
      filter(({ length }) => length >= expected.length),
      map((bytes) => `${bytes}` === `${expected}`),
      timeout({ first: LONGEST_ANSWER, with: () => of(false) }),
    );
    const isRight = firstValueFrom(answer);
    this.send(frame);
    return isRight;
  }

  /** Drops what arrives until nothing more does. */
  private async quiet(): Promise<void> {
    await firstValueFrom(
      this.answers.pipe(startWith(undefined), debounceTime(QUIET), timeout({ first: LONGEST_NOISE })),
    );
  }

  private async isHeard(): Promise<void> {
    await firstValueFrom(
      this.socket.connectionStatus$.pipe(
        first(Boolean),
        timeout(CONSTANTS.CONNECT_TIMEOUT_DELAY),
        this.device.untilDestroyed(),
      ),
    );
  }

  private send(frame: Uint8Array): void {
    this.lastCodeSent = Date.now();
    this.socket.send(frame);
  }
}

/** The same shape as a line of the firmware file: a letter, the count of what follows, and a byte that completes the sum. */
function commandFrame(command: number, address: readonly number[], value: number): Uint8Array {
  const bytes = [address.length + 2, ...address, value];
  return Uint8Array.from([command, ...bytes, 255 - sumOf(bytes)]);
}
