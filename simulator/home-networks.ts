/** The wireless networks of the neighbourhood, as a Wi-Fi module hears them: some of them twice, one without its name. */
export const NETWORKS_AROUND = [
  ['Reefhouse', 'aa:00:00:00:00:01', 1, -67, 4],
  ['Reefhouse', 'aa:00:00:00:00:02', 6, -52, 4],
  ['Küche', 'aa:00:00:00:00:03', 11, -63, 4],
  ['Guests', 'aa:00:00:00:00:04', 6, -74, 7],
  ['', 'aa:00:00:00:00:05', 3, -80, 4],
].map(([ssid, bssid, channel, rssi, encryptionType]) => ({
  ssid,
  bssid,
  channel,
  rssi,
  encryptionType,
  hidden: !ssid,
}));

/** Where the phone is at home. */
export const HOME = 'Reefhouse';

const KEYS: Record<string, string> = { [HOME]: 'a=b&c d+%9', Küche: 'meersalz7', Guests: '' };

export const isKeyOf = (ssid: string, key: string): boolean => KEYS[ssid] === key;

/** What a new device gets there. */
export const ADDRESS_AT_HOME = '192.168.1.77';
