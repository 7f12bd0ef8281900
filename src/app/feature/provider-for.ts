import type { QuarvDevice } from '@core/model/quarv-device';

/** For what has a state of its own, as a manual mode: there is one for each device, made when it is first asked for. */
export function perDevice<Provider>(make: (device: QuarvDevice) => Provider): (device: QuarvDevice) => Provider {
  const made = new WeakMap<QuarvDevice, Provider>();
  return (device) => {
    const provider = made.get(device) ?? make(device);
    made.set(device, provider);
    return provider;
  };
}

/** Finds a feature's provider of a device; none where there is no device, or none that has the feature. */
export function providerFor<Provider>(
  Maker: new (device: QuarvDevice) => Provider,
  has: (device: QuarvDevice) => boolean,
): (device?: QuarvDevice) => Provider | undefined {
  const of = perDevice((device) => new Maker(device));
  return (device) => (device && has(device) ? of(device) : undefined);
}
