import type { ManagedDevice } from '@core/model/managed-device';
import type { QuarvDeviceProvider } from './quarv-device-provider';

/** Holds the connected device for everyone who works with it. */
export class CurrentDevice {
  currentDevice?: QuarvDeviceProvider;
  managedDevice?: ManagedDevice;
  deviceName?: string;
  private previouslyDestroyedDevice?: QuarvDeviceProvider;

  /** The connected device; with the flag, after a disconnect, the one that was connected last. */
  get(orPreviouslyDestroyed = false): QuarvDeviceProvider | undefined {
    return this.currentDevice ?? (orPreviouslyDestroyed ? this.previouslyDestroyedDevice : undefined);
  }

  /** Without arguments: no device is connected any more. */
  set(device?: QuarvDeviceProvider, managedDevice?: ManagedDevice, deviceName?: string): void {
    if (!device) this.previouslyDestroyedDevice = this.currentDevice;
    this.currentDevice = device;
    this.managedDevice = managedDevice;
    this.deviceName = deviceName;
  }
}
