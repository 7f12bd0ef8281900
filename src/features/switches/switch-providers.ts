import type { FeatureMakers } from '@core/model/feature-providers';
import type { QuarvDevice } from '@core/model/quarv-device';
import { QuarvDeviceProviderSwitchchannelsAndFunctions } from './switch.provider';

declare module '@core/model/quarv-device' {
  interface QuarvDevice {
    quarvDeviceMedrix4ProviderSwitchchannelsAndFunctions?: QuarvDeviceProviderSwitchchannelsAndFunctions;
    quarvDeviceMedrix3ProviderSwitchchannelsAndFunctions?: QuarvDeviceProviderSwitchchannelsAndFunctions;
    quarvDeviceMedrixMiniProviderSwitchchannelsAndFunctions?: QuarvDeviceProviderSwitchchannelsAndFunctions;
  }
}

const provider = (device: QuarvDevice) => new QuarvDeviceProviderSwitchchannelsAndFunctions(device);

export const providers: FeatureMakers = {
  quarvDeviceMedrix4ProviderSwitchchannelsAndFunctions: provider,
  quarvDeviceMedrix3ProviderSwitchchannelsAndFunctions: provider,
  quarvDeviceMedrixMiniProviderSwitchchannelsAndFunctions: provider,
};

/** Only controllers have switch channels. */
export const switchProvider = (device?: QuarvDevice): QuarvDeviceProviderSwitchchannelsAndFunctions | undefined =>
  device?.quarvDeviceMedrix4ProviderSwitchchannelsAndFunctions ??
  device?.quarvDeviceMedrix3ProviderSwitchchannelsAndFunctions ??
  device?.quarvDeviceMedrixMiniProviderSwitchchannelsAndFunctions;
