import { familyProviders } from '@app/feature/family-providers';
import { QuarvDeviceProviderSwitchchannelsAndFunctions } from './switch.provider';

/** Only controllers have switch channels. */
export const { makers: providers, of: switchProvider } = familyProviders(
  QuarvDeviceProviderSwitchchannelsAndFunctions,
  [
    'quarvDeviceMedrix4ProviderSwitchchannelsAndFunctions',
    'quarvDeviceMedrix3ProviderSwitchchannelsAndFunctions',
    'quarvDeviceMedrixMiniProviderSwitchchannelsAndFunctions',
  ],
);
