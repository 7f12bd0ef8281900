import type { FeatureMakers } from '@core/model/feature-providers';
import type { QuarvDevice } from '@core/model/quarv-device';
import { QuarvDeviceDodevProviderSensor } from './dodev-sensor.provider';
import { QuarvDeviceProviderSensor } from './sensor.provider';

declare module '@core/model/quarv-device' {
  interface QuarvDevice {
    quarvDeviceMedrix4ProviderSensor?: QuarvDeviceProviderSensor;
    quarvDeviceMedrix3ProviderSensor?: QuarvDeviceProviderSensor;
    quarvDeviceMedrixMiniProviderSensor?: QuarvDeviceProviderSensor;
    quarvDeviceRoder2ProviderSensor?: QuarvDeviceDodevProviderSensor;
    quarvDeviceZuzud3ProviderSensor?: QuarvDeviceDodevProviderSensor;
    /** The names of the sensor types in the user's language. Set before the first sensor is listed. */
    sensorDescriptionTranslations?: Record<string, { NAME: string }>;
  }
}

const controller = (device: QuarvDevice) => new QuarvDeviceProviderSensor(device);
const dosingPump = (device: QuarvDevice) => new QuarvDeviceDodevProviderSensor(device);

export const providers: FeatureMakers = {
  quarvDeviceMedrix4ProviderSensor: controller,
  quarvDeviceMedrix3ProviderSensor: controller,
  quarvDeviceMedrixMiniProviderSensor: controller,
  quarvDeviceRoder2ProviderSensor: dosingPump,
  quarvDeviceZuzud3ProviderSensor: dosingPump,
};

/** The sensors of a controller; none for other devices. */
export const controllerSensors = (device?: QuarvDevice): QuarvDeviceProviderSensor | undefined =>
  device?.quarvDeviceMedrix4ProviderSensor ??
  device?.quarvDeviceMedrix3ProviderSensor ??
  device?.quarvDeviceMedrixMiniProviderSensor;

/** The temperature sensor of a dosing pump; none for other devices. */
export const dosingPumpSensor = (device?: QuarvDevice): QuarvDeviceDodevProviderSensor | undefined =>
  device?.quarvDeviceRoder2ProviderSensor ?? device?.quarvDeviceZuzud3ProviderSensor;
