import type { CurrentDevice } from './current-device';
import type { OpenLink } from './open-link';
import type { QuarvDeviceProvider } from './quarv-device-provider';

/** What a device object needs from above. */
export interface DeviceServices {
  log(channel: 'appEvents', entry: unknown): void;
  currentDevice: CurrentDevice;
  openLink: OpenLink;
  /** Makers of feature providers, by the name of the device object's property that holds the provider. */
  features: Readonly<Record<string, (device: QuarvDeviceProvider) => object>>;
}
