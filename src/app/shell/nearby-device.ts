import { inject } from '@angular/core';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { LoggingProvider } from '@app/services/logging';
import { QuarvDeviceProvider } from '@core/link/quarv-device-provider';
import { CONSTANTS } from '@core/model/constants';
import { Family } from '@core/model/family';
import { ManagedDevice } from '@core/model/managed-device';
import { OPEN_LINK } from '@platform/open-link';

/** Where every device is reached by those who joined its own Wi-Fi. */
const HOST = '192.168.4.1';

class Controller extends QuarvDeviceProvider {
  override readonly family = Family.Medrix4;
}

/** Connects the device whose Wi-Fi the phone has joined. Call it where a component or service is built. */
export function connectNearbyDevice(): QuarvDeviceProvider {
  const logging = inject(LoggingProvider);
  const record = Object.assign(new ManagedDevice(), { Host: HOST, Port: CONSTANTS.ESP32_WS_SERVER_PORT });
  return new Controller(record, {
    log: (channel, entry) => void logging.log(channel, entry),
    currentDevice: inject(CURRENT_DEVICE),
    openLink: inject(OPEN_LINK),
    features: {},
  });
}
