import type { FeatureMakers } from '@core/model/feature-providers';
import type { QuarvDevice } from '@core/model/quarv-device';
import { QuarvDeviceProviderGeneral } from './general.provider';

declare module '@core/model/quarv-device' {
  interface QuarvDevice {
    quarvDeviceMedrix4ProviderGeneral?: QuarvDeviceProviderGeneral;
    quarvDeviceMedrix3ProviderGeneral?: QuarvDeviceProviderGeneral;
    quarvDeviceMedrixMiniProviderGeneral?: QuarvDeviceProviderGeneral;
    quarvDeviceRoder2ProviderGeneral?: QuarvDeviceProviderGeneral;
    quarvDeviceZuzud3ProviderGeneral?: QuarvDeviceProviderGeneral;
    quarvDeviceLirraKQ7xxxProviderGeneral?: QuarvDeviceProviderGeneral;
    quarvDeviceLirraKQ8xxxProviderGeneral?: QuarvDeviceProviderGeneral;
  }
}

/** Every family has one of these. */
const PROPERTIES = [
  'quarvDeviceMedrix4ProviderGeneral',
  'quarvDeviceMedrix3ProviderGeneral',
  'quarvDeviceMedrixMiniProviderGeneral',
  'quarvDeviceRoder2ProviderGeneral',
  'quarvDeviceZuzud3ProviderGeneral',
  'quarvDeviceLirraKQ7xxxProviderGeneral',
  'quarvDeviceLirraKQ8xxxProviderGeneral',
] as const;

const provider = (device: QuarvDevice) => new QuarvDeviceProviderGeneral(device);

export const providers: FeatureMakers = Object.fromEntries(PROPERTIES.map((property) => [property, provider]));

export const generalProvider = (device: QuarvDevice): QuarvDeviceProviderGeneral =>
  PROPERTIES.map((property) => device[property]).find((provider) => !!provider)!;
