/*
 * Joins a device object of the app to a simulated controller by links in memory, so that tests can
 * move time on themselves. `read`, `write` and `follow` go through the device and put their
 * outcomes as short sentences into `events`, in the order in which they happen. `start` and `stop`
 * belong together, since they switch the global timers to fake ones and back.
 */
import { confirmSaved } from '@core/link/confirm-saved';
import { CurrentDevice } from '@core/link/current-device';
import type { CodeSelect } from '@core/link/code-data-pair';
import type { OpenLink } from '@core/link/open-link';
import type { MaxAge } from '@core/link/quarv-device-provider';
import { createQuarvDevice } from '@core/model/families';
import { ManagedDevice } from '@core/model/managed-device';
import type { QuarvDevice } from '@core/model/quarv-device';
import { startDevice } from '@simulator/device';
import type { DeviceOptions, SimulatedDevice } from '@simulator/device-types';
import { MemoryLinks } from '@simulator/memory-links';
import { distinctUntilChanged } from 'rxjs';
import { vi } from 'vitest';

/** A device object joined to a simulated controller, on fake time. Notes what becomes of its reads and writes. */
export class ConnectedController {
  readonly log = vi.fn();
  readonly currentDevice = new CurrentDevice();
  readonly events: string[] = [];
  readonly links: MemoryLinks;
  readonly device: QuarvDevice;

  static async start(ConnectionType?: number, options: DeviceOptions = {}, wrap?: (open: OpenLink) => OpenLink) {
    const simulated = await startDevice(options);
    // The clock is faked only after the simulator has started, as nothing would move fake time on
    // while that is awaited.
    vi.useFakeTimers();
    return new ConnectedController(simulated, ConnectionType, wrap);
  }

  /**
   * Private, because `start` has to await the simulator and fake the clock before the device is
   * made.
   */
  private constructor(
    readonly simulated: SimulatedDevice,
    ConnectionType?: number,
    wrap: (open: OpenLink) => OpenLink = (open) => open,
  ) {
    this.links = new MemoryLinks(simulated);
    const { log, currentDevice } = this;
    const record = Object.assign(new ManagedDevice(), { ConnectionType, MyQuarvID: simulated.cloudId });
    const services = { log, currentDevice, openLink: wrap(this.links.openLink), features: {} };
    this.device = createQuarvDevice(record, true, services);
    this.device.firmwareVersion = 753;
  }

  /**
   * The event comes with the answer, not with the call: code 5 answered by 12 adds "5 is 12". A
   * read that fails adds none.
   */
  readonly read = (code: number, maxAge: MaxAge = 0, isStringData = false): void => {
    this.device
      .EnqueueCodesForEnquiryAsync([{ code, isStringData }], maxAge)
      .subscribe(([answer]) => this.events.push(`${code} is ${isStringData ? answer!.stringData : answer!.data}`));
  };

  /**
   * The type of the value chooses the field: 7 goes into `data`, '7' into `stringData`. `more` is
   * spread last and can override both. A caller that passes `ended` gets the outcome itself, and
   * nothing is added to `events`.
   */
  readonly write = (
    code: number,
    value: number | string,
    more: Partial<CodeSelect> = {},
    ended: (outcome: 'saved' | 'failed') => void = (outcome) => this.events.push(`${code} ${outcome} ${value}`),
  ): void => {
    const select = { code, [typeof value === 'string' ? 'stringData' : 'data']: value, ...more };
    this.device
      .EnqueueCodesForSelectAsync([select])
      .pipe(confirmSaved())
      .subscribe({ next: () => ended('saved'), error: () => ended('failed') });
  };

  /** Notes every change of a live value. */
  readonly follow = (code: number, period: number): void => {
    // The first value is noted as well, and repeats are dropped: 5, 5, 6 gives two events.
    this.device.activityStates
      .registerCodes([code], period)
      .pipe(distinctUntilChanged((one, other) => one.data === other.data))
      .subscribe(({ data }) => this.events.push(`${code} shows ${data}`));
  };

  async stop(): Promise<void> {
    this.device.destroy();
    // Real time has to be back before the simulator is awaited, or a timer it needs for stopping
    // would never fire.
    vi.useRealTimers();
    await this.simulated.stop();
  }
}
