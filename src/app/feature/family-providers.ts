import type { FeatureMakers } from '@core/model/feature-providers';
import type { FeatureProperty } from '@core/model/feature-properties';
import type { QuarvDevice } from '@core/model/quarv-device';

/** A feature's provider where each family's device object holds it under another name: how it is made, and found again. */
export function familyProviders<Provider extends object>(
  Maker: new (device: QuarvDevice) => Provider,
  properties: readonly FeatureProperty[],
) {
  const makers: FeatureMakers = Object.fromEntries(
    properties.map((property) => [property, (device: QuarvDevice) => new Maker(device)]),
  );
  return {
    makers,
    /** That of the device; none when its family has none. */
    of(device?: QuarvDevice): Provider | undefined {
      const held = device as Partial<Record<FeatureProperty, Provider>> | undefined;
      return properties.map((property) => held?.[property]).find((provider) => provider !== undefined);
    },
  };
}
