import type { HeardNetwork } from '@platform/phone-wifi';

/** dB. */
const SMALL_CHANGE = 15;

/**
 * Networks as people choose from them: each name once, the strongest first, and none without a name. Small changes of a signal
 * since the list before move nothing.
 */
export function calmList<Network extends HeardNetwork>(
  before: readonly Network[],
  heard: readonly Network[],
): Network[] {
  const named = new Map<string, Network>();
  for (const network of heard) {
    const rssi = Math.max(network.rssi, named.get(network.ssid)?.rssi ?? -Infinity);
    if (network.ssid) named.set(network.ssid, { ...(named.get(network.ssid) ?? network), rssi });
  }
  const calm = Array.from(named.values(), (network) => {
    const old = before.find(({ ssid }) => ssid === network.ssid)?.rssi ?? Infinity;
    return Math.abs(old - network.rssi) < SMALL_CHANGE ? { ...network, rssi: old } : network;
  });
  return calm.sort((one, other) => other.rssi - one.rssi);
}
