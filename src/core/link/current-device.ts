import type { ManagedDevice } from '@core/model/managed-device';
import type { QuarvDevice } from '@core/model/quarv-device';
import { BehaviorSubject, filter, type Observable, switchMap } from 'rxjs';

/** Holds the connected device for everyone who works with it. */
export class CurrentDevice {
  managedDevice?: ManagedDevice;
  deviceName?: string;
  private readonly device = new BehaviorSubject<QuarvDevice | undefined>(undefined);

  /** Whether the device takes the user's changes, as `isWritable`; after a disconnect, what held for the last one. */
  readonly writable$: Observable<boolean> = this.device.pipe(
    filter((device) => device !== undefined),
    switchMap((device) => device.writable$),
  );

  /** The connected device. */
  get(): QuarvDevice | undefined {
    return this.device.value;
  }

  /** Without arguments: no device is connected any more. */
  set(device?: QuarvDevice, managedDevice?: ManagedDevice, deviceName?: string): void {
    this.managedDevice = managedDevice;
    this.deviceName = deviceName;
    this.device.next(device);
  }
}
