import type { FeatureMakers } from '@core/model/feature-providers';
import { Family } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { QuarvDeviceProviderTimer } from './timer.provider';

declare module '@core/model/quarv-device' {
  interface QuarvDevice {
    quarvDeviceMedrix4ProviderTimer?: QuarvDeviceProviderTimer;
    quarvDeviceMedrix3ProviderTimer?: QuarvDeviceProviderTimer;
    quarvDeviceMedrixMiniProviderTimer?: QuarvDeviceProviderTimer;
    quarvDeviceRoder2ProviderTimer?: QuarvDeviceProviderTimer;
    quarvDeviceZuzud3ProviderTimer?: QuarvDeviceProviderTimer;
  }
}

const provider = (device: QuarvDevice) => new QuarvDeviceProviderTimer(device);

export const providers: FeatureMakers = {
  quarvDeviceMedrix4ProviderTimer: provider,
  quarvDeviceMedrix3ProviderTimer: provider,
  quarvDeviceMedrixMiniProviderTimer: provider,
  quarvDeviceRoder2ProviderTimer: provider,
  quarvDeviceZuzud3ProviderTimer: provider,
};

export const timerProvider = (device?: QuarvDevice): QuarvDeviceProviderTimer | undefined =>
  device?.quarvDeviceMedrix4ProviderTimer ??
  device?.quarvDeviceMedrix3ProviderTimer ??
  device?.quarvDeviceMedrixMiniProviderTimer ??
  device?.quarvDeviceRoder2ProviderTimer ??
  device?.quarvDeviceZuzud3ProviderTimer;

/** More than some devices tell of themselves. */
const COUNTS: Partial<Record<Family, number>> = { [Family.Medrix4]: 32, [Family.Medrix3]: 32, [Family.MedrixMini]: 4 };

/** The indexes of a device's timers, for all who offer a choice of them. */
export const getInstalledTimers = ({ family }: QuarvDevice): number[] =>
  Array.from({ length: COUNTS[family] ?? 2 }, (_, index) => index);
