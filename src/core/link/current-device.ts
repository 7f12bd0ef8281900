import type { ManagedDevice } from '@core/model/managed-device';
import type { QuarvDevice } from '@core/model/quarv-device';

/** Holds the connected device for everyone who works with it. */
export class CurrentDevice {
  currentDevice?: QuarvDevice;
  managedDevice?: ManagedDevice;
  deviceName?: string;
  private previouslyDestroyedDevice?: QuarvDevice;

  /** The connected device; with the flag, after a disconnect, the one that was connected last. */
  get(orPreviouslyDestroyed = false): QuarvDevice | undefined {
    return this.currentDevice ?? (orPreviouslyDestroyed ? this.previouslyDestroyedDevice : undefined);
  }

  /** Without arguments: no device is connected any more. */
  set(device?: QuarvDevice, managedDevice?: ManagedDevice, deviceName?: string): void {
    if (!device) this.previouslyDestroyedDevice = this.currentDevice;
    this.currentDevice = device;
    this.managedDevice = managedDevice;
    this.deviceName = deviceName;
  }
}
