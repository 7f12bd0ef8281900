import type { FeatureMakers } from '@core/model/feature-providers';
import type { QuarvDevice } from '@core/model/quarv-device';
import { QuarvDeviceProviderSensor } from './sensor.provider';

declare module '@core/model/quarv-device' {
  interface QuarvDevice {
    quarvDeviceMedrix4ProviderSensor?: QuarvDeviceProviderSensor;
    quarvDeviceMedrix3ProviderSensor?: QuarvDeviceProviderSensor;
    quarvDeviceMedrixMiniProviderSensor?: QuarvDeviceProviderSensor;
    /** The names of the sensor types in the user's language. Set before the first sensor is listed. */
    sensorDescriptionTranslations?: Record<string, { NAME: string }>;
  }
}

const controller = (device: QuarvDevice) => new QuarvDeviceProviderSensor(device);

export const providers: FeatureMakers = {
  quarvDeviceMedrix4ProviderSensor: controller,
  quarvDeviceMedrix3ProviderSensor: controller,
  quarvDeviceMedrixMiniProviderSensor: controller,
};
