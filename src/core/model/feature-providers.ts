import { FEATURE_PROPERTIES, type FeatureProperty, SAME_PROVIDER } from './feature-properties';
import type { QuarvDevice } from './quarv-device';

/**
 * Makers of the feature providers that exist, by the property of the device object that holds the provider. Where code
 * that may not import the feature uses a provider, the feature tells the type of the property beside its maker:
 *
 *     declare module '@core/model/quarv-device' {
 *       interface QuarvDevice {
 *         quarvDeviceProviderAlarms?: QuarvDeviceProviderAlarms;
 *       }
 *     }
 */
export type FeatureMakers = Readonly<Partial<Record<FeatureProperty, (device: QuarvDevice) => object>>>;

/** Gives a new device object the providers of its family, in the family's order. */
export function makeFeatureProviders(
  device: QuarvDevice,
  makers: FeatureMakers,
  properties: readonly FeatureProperty[] = FEATURE_PROPERTIES[device.family],
): void {
  const providers = device as Partial<Record<FeatureProperty, object>>;
  for (const property of properties) {
    const same = SAME_PROVIDER[property];
    const provider = same ? providers[same] : makers[property]?.(device);
    if (provider) providers[property] = provider;
  }
}
