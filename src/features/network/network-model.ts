import { EMPTY_INTERFACE, type NetworkInterfaceParas } from '@app/feature/network-interface';

// What isn't known, by its kind.
const TEXT = null as string | null;
const NUMBER = null as number | null;
const FLAG = null as boolean | null;

/** Stands for a password that the device hasn't told. */
export const UNTOLD = '????????';

export const EMPTY_NETWORK = {
  resourceIndex: 0,
  WebinterfaceAdminPW: TEXT,
  WebinterfaceGuestPW: TEXT,
  WebinterfacePort: NUMBER,
  WebinterfaceWebcamAddress: TEXT,
  external_web_address: TEXT,
  /** An address or a name. */
  ntpHost: TEXT,
  ntp_interval: NUMBER,
  /** Hours. */
  ntp_timezone: NUMBER,

  wifiFirmwareVersion: NUMBER,
  /** The Wi-Fi module has a port for a cable. */
  eth_available: FLAG,
  /** Of the older Wi-Fi module: 1 while the device uses it, 0 while it uses its cable. */
  wifiEnabled: NUMBER,
  sta_currentIP: TEXT,
  eth_currentIP: TEXT,

  // As a client of a network. A device without Wi-Fi has its cable's addresses here.
  sta_active: FLAG,
  sta_ssid: TEXT,
  sta_encryption: NUMBER,
  sta_encryptiontype: NUMBER,
  sta_passphrase: TEXT,
  sta_dhcp: FLAG,
  sta_ipa_addr: TEXT,
  sta_ipa_subnet: TEXT,
  sta_ipa_gw: TEXT,
  sta_ipa_dns: TEXT,
  sta_ipa_dns2: TEXT,

  // Its own access point
  ap_active: FLAG,
  ap_ssid: TEXT,
  ap_ssid_hidden: FLAG,
  ap_encryption: NUMBER,
  ap_encryptiontype: NUMBER,
  ap_passphrase: TEXT,
  ap_ipa_addr: TEXT,
  ap_ipa_subnet: TEXT,
  phy_mode: NUMBER,
  phy_ap_channel: NUMBER,

  // The Wi-Fi module's port for a cable
  eth_mode: FLAG,
  eth_dhcp: FLAG,
  eth_ipa_addr: TEXT,
  eth_ipa_subnet: TEXT,
  eth_ipa_gw: TEXT,
  eth_ipa_dns1: TEXT,
  eth_ipa_dns2: TEXT,
};

/** How a device joins networks, and what it offers there. What it hasn't told, or lacks, is null; the empty text is no address. */
export type NetworkPagePara = Readonly<typeof EMPTY_NETWORK>;
export type NetworkField = Exclude<keyof NetworkPagePara, 'resourceIndex'>;

/** What people call a device's interfaces. */
export const INTERFACE_NAMES = { client: 'NETWORK.CLIENT', accessPoint: 'NETWORK.ACCESS_POINT', lan: 'NETWORK.LAN' };
export type InterfaceKind = keyof typeof INTERFACE_NAMES;
type Slots = Readonly<Partial<Record<keyof NetworkInterfaceParas, NetworkField>>>;

/** Which fields of the device hold what an interface has. */
const INTERFACES: Readonly<Record<InterfaceKind, Slots>> = {
  client: {
    isActive: 'sta_active',
    ssid: 'sta_ssid',
    encryption: 'sta_encryption',
    encryptiontype: 'sta_encryptiontype',
    passphrase: 'sta_passphrase',
  },
  accessPoint: {
    isActive: 'ap_active',
    ssid: 'ap_ssid',
    ssid_hidden: 'ap_ssid_hidden',
    encryption: 'ap_encryption',
    encryptiontype: 'ap_encryptiontype',
    passphrase: 'ap_passphrase',
    phy_channel: 'phy_ap_channel',
  },
  lan: { isActive: 'eth_mode' },
};

const ADDRESSES = {
  client: {
    dhcp: 'sta_dhcp',
    ipa_addr: 'sta_ipa_addr',
    ipa_subnet: 'sta_ipa_subnet',
    ipa_gw: 'sta_ipa_gw',
    ipa_dns: 'sta_ipa_dns',
    ipa_dns2: 'sta_ipa_dns2',
  },
  accessPoint: { ipa_addr: 'ap_ipa_addr', ipa_subnet: 'ap_ipa_subnet' },
  lan: {
    dhcp: 'eth_dhcp',
    ipa_addr: 'eth_ipa_addr',
    ipa_subnet: 'eth_ipa_subnet',
    ipa_gw: 'eth_ipa_gw',
    ipa_dns: 'eth_ipa_dns1',
    ipa_dns2: 'eth_ipa_dns2',
  },
} as const satisfies Record<InterfaceKind, Slots>;

/** The older Wi-Fi module has one set of addresses, whatever it is, but an 802.11 mode for its access point alone. */
function slotsOf({ wifiEnabled }: NetworkPagePara, kind: InterfaceKind): Slots {
  if (wifiEnabled === null) return { ...INTERFACES[kind], ...ADDRESSES[kind] };
  return { ...INTERFACES[kind], ...(kind === 'accessPoint' && { phy_mode: 'phy_mode' }) };
}

export function interfaceOf(settings: NetworkPagePara, kind: InterfaceKind): NetworkInterfaceParas {
  const values = Object.entries(slotsOf(settings, kind)).map(([slot, field]) => [slot, settings[field]]);
  const known = Object.fromEntries(values) as Partial<NetworkInterfaceParas>;
  return { ...EMPTY_INTERFACE, ...known, isActive: !!known.isActive };
}

/** What changes in the device's settings when this changes in one of its interfaces. */
export function changesOf(
  settings: NetworkPagePara,
  kind: InterfaceKind,
  changes: Partial<NetworkInterfaceParas>,
): Partial<NetworkPagePara> {
  const slots = slotsOf(settings, kind);
  const values = Object.entries(changes).map(([slot, value]) => [slots[slot as keyof Slots], value]);
  return Object.fromEntries(values);
}

/** An address that was typed before DHCP was switched on again counts as not typed. */
export function withoutIdleAddresses(edited: NetworkPagePara, stored: NetworkPagePara): NetworkPagePara {
  const idle = [ADDRESSES.client, ADDRESSES.lan].flatMap(({ dhcp, ...addresses }) =>
    edited[dhcp] ? Object.values(addresses) : [],
  );
  return { ...edited, ...Object.fromEntries(idle.map((field) => [field, stored[field]])) };
}
