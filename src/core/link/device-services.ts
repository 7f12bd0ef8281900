import type { CurrentDevice } from './current-device';
import type { OpenLink } from './open-link';

/** What a device object needs from above. */
export interface DeviceServices {
  log(channel: 'appEvents', entry: unknown): void;
  currentDevice: CurrentDevice;
  openLink: OpenLink;
}
