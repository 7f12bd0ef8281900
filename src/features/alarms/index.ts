import type { FeatureMakers } from '@core/model/feature-providers';
import { QuarvDeviceProviderAlarms } from './alarms.provider';

declare module '@core/model/quarv-device' {
  interface QuarvDevice {
    /** Luminaires have none. */
    quarvDeviceProviderAlarms?: QuarvDeviceProviderAlarms;
  }
}

export const providers: FeatureMakers = {
  quarvDeviceProviderAlarms: (device) => new QuarvDeviceProviderAlarms(device),
};

export const pages = {};
