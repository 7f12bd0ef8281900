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
