/*
 * Lists one provider class under a name for each family and finds the one for a given device. The
 * lookup asserts that there is one, which holds only while every family has its name here.
 */
import { familyProviders } from '@app/feature/family-providers';
import type { QuarvDevice } from '@core/model/quarv-device';
import { QuarvDeviceProviderGeneral } from './general.provider';

const families = familyProviders(QuarvDeviceProviderGeneral, [
  'quarvDeviceMedrix4ProviderGeneral',
  'quarvDeviceMedrix3ProviderGeneral',
  'quarvDeviceMedrixMiniProviderGeneral',
  'quarvDeviceRoder2ProviderGeneral',
  'quarvDeviceZuzud3ProviderGeneral',
  'quarvDeviceLirraKQ7xxxProviderGeneral',
  'quarvDeviceLirraKQ8xxxProviderGeneral',
]);

export const providers = families.makers;

/** Every family has one. */
export const generalProvider = (device: QuarvDevice): QuarvDeviceProviderGeneral => families.of(device)!;
