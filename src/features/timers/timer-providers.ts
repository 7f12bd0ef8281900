import { familyProviders } from '@app/feature/family-providers';
import { Family } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { QuarvDeviceProviderTimer } from './timer.provider';

export const { makers: providers, of: timerProvider } = familyProviders(QuarvDeviceProviderTimer, [
  'quarvDeviceMedrix4ProviderTimer',
  'quarvDeviceMedrix3ProviderTimer',
  'quarvDeviceMedrixMiniProviderTimer',
  'quarvDeviceRoder2ProviderTimer',
  'quarvDeviceZuzud3ProviderTimer',
]);

/** More than some devices tell of themselves. */
const COUNTS: Partial<Record<Family, number>> = { [Family.Medrix4]: 32, [Family.Medrix3]: 32, [Family.MedrixMini]: 4 };

/** The indexes of a device's timers, for all who offer a choice of them. */
export const getInstalledTimers = ({ family }: QuarvDevice): number[] =>
  Array.from({ length: COUNTS[family] ?? 2 }, (_, index) => index);
