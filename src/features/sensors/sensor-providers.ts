import { familyProviders } from '@app/feature/family-providers';
import type { FeatureMakers } from '@core/model/feature-providers';
import { QuarvDeviceDodevProviderSensor } from './dodev-sensor.provider';
import { QuarvDeviceProviderSensor } from './sensor.provider';

declare module '@core/model/quarv-device' {
  interface QuarvDevice {
    /** The names of the sensor types in the user's language. Set before the first sensor is listed. */
    sensorDescriptionTranslations?: Record<string, { NAME: string }>;
  }
}

const controllers = familyProviders(QuarvDeviceProviderSensor, [
  'quarvDeviceMedrix4ProviderSensor',
  'quarvDeviceMedrix3ProviderSensor',
  'quarvDeviceMedrixMiniProviderSensor',
]);
const dosingPumps = familyProviders(QuarvDeviceDodevProviderSensor, [
  'quarvDeviceRoder2ProviderSensor',
  'quarvDeviceZuzud3ProviderSensor',
]);

export const providers: FeatureMakers = { ...controllers.makers, ...dosingPumps.makers };

/** The sensors of a controller; none for other devices. */
export const controllerSensors = controllers.of;

/** The temperature sensor of a dosing pump; none for other devices. */
export const dosingPumpSensor = dosingPumps.of;
