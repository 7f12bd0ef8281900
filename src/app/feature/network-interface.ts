import { required, type SchemaPath, type SchemaPathTree } from '@angular/forms/signals';
import { type Choice, editableIf, hostAddress, type Told, withinBytes } from '@app/forms';
import { DODEV_DEFS as DEFS } from '@core/model/codes/device-defs';
import { INPUT_LIMITS } from '@core/model/limits/input-limits';

/**
 * One of a device's ways into a network: as a client, by its own access point, or by cable. What this one lacks is null and has no
 * row. Addresses are dotted; the empty text is none.
 */
export interface NetworkInterfaceParas {
  readonly isActive: boolean;
  readonly ssid: string | null;
  readonly ssid_hidden: boolean | null;
  /** One of the `HF_WSKEY_AUTH_` numbers. */
  readonly encryption: number | null;
  /** One of the `HF_WSKEY_ENCR_` numbers. Only the older Wi-Fi module has it. */
  readonly encryptiontype: number | null;
  readonly passphrase: string | null;
  readonly phy_mode: number | null;
  /** 0: the device chooses. */
  readonly phy_channel: number | null;
  readonly dhcp: boolean | null;
  readonly ipa_addr: string | null;
  readonly ipa_subnet: string | null;
  readonly ipa_gw: string | null;
  readonly ipa_dns: string | null;
  readonly ipa_dns2: string | null;
}

export const EMPTY_INTERFACE: NetworkInterfaceParas = {
  isActive: false,
  ssid: null,
  ssid_hidden: null,
  encryption: null,
  encryptiontype: null,
  passphrase: null,
  phy_mode: null,
  phy_channel: null,
  dhcp: null,
  ipa_addr: null,
  ipa_subnet: null,
  ipa_gw: null,
  ipa_dns: null,
  ipa_dns2: null,
};

const isOlderModule = ({ encryptiontype }: NetworkInterfaceParas): boolean => encryptiontype !== null;
const isAccessPoint = ({ ssid_hidden }: NetworkInterfaceParas): boolean => ssid_hidden !== null;

/** The same for all families: a device that is set up isn't connected yet. */
const limits = INPUT_LIMITS.network;

/** Which rows of an interface can be edited, and what they take. While it is off, none does. */
export function interfaceRules(row: SchemaPathTree<Told<NetworkInterfaceParas>>): void {
  const { ssid, ssid_hidden, encryption, encryptiontype, passphrase, phy_mode, phy_channel, dhcp } = row;
  editableIf(row, ({ isActive }) => isActive, [
    ...[ssid, ssid_hidden, encryption, encryptiontype, passphrase, phy_mode, phy_channel, dhcp],
  ]);
  // The older module names its access point itself.
  editableIf(row, (one) => !isOlderModule(one) || !isAccessPoint(one), [ssid]);
  required(ssid);
  withinBytes(row, ssid, () => ({ min: limits.ssidMinLength, max: limits.ssidMaxLength }));
  required(passphrase, { when: ({ valueOf }) => valueOf(encryption) !== DEFS.HF_WSKEY_AUTH_OPEN });
  withinBytes(row, passphrase, ({ encryption }) =>
    encryption === DEFS.HF_WSKEY_AUTH_SHARED
      ? { min: limits.sharedPassphraseMinLength, max: limits.sharedPassphraseMaxLength }
      : { min: limits.passphraseMinLength, max: limits.passphraseMaxLength },
  );
  const { ipa_addr, ipa_subnet, ipa_gw, ipa_dns, ipa_dns2 } = row;
  addressRules(row, ({ isActive, dhcp }) => isActive && !dhcp, [ipa_addr, ipa_subnet, ipa_gw, ipa_dns], [ipa_dns2]);
}

/** Addresses are typed only where the interface doesn't get them by DHCP. */
export function addressRules<T>(
  record: SchemaPath<T>,
  isFixed: (record: T) => boolean,
  needed: SchemaPath<string>[],
  others: SchemaPath<string>[] = [],
): void {
  const addresses = [...needed, ...others];
  editableIf(record, isFixed, addresses);
  for (const address of needed) required(address);
  for (const address of addresses) hostAddress(address, 'ip');
}

const choicesOf = (group: string, numbers: Readonly<Record<string, number>>): Choice<number>[] =>
  Object.entries(numbers).map(([name, value]) => ({ value, text: `${group}.${name}` }));

const AUTHENTICATIONS = choicesOf('NETWORK.VIEWS.DROPDOWN_ENCRYPTION', {
  OPEN: DEFS.HF_WSKEY_AUTH_OPEN,
  SHARED: DEFS.HF_WSKEY_AUTH_SHARED,
  WPA: DEFS.HF_WSKEY_AUTH_WPAPSK,
  WPA2: DEFS.HF_WSKEY_AUTH_WPA2PSK,
  WPA_WPA2: DEFS.HF_WSKEY_AUTH_WPAPSKWPA2PSK,
});
const ENCRYPTION_TYPES = choicesOf('NETWORK.VIEWS.DROPDOWN_ENCRYPTIONTYPE', {
  NONE: DEFS.HF_WSKEY_ENCR_NONE,
  WEP: DEFS.HF_WSKEY_ENCR_WEP,
  TKIP: DEFS.HF_WSKEY_ENCR_TKIP,
  AES: DEFS.HF_WSKEY_ENCR_AES,
  TKIP_AES: DEFS.HF_WSKEY_ENCR_TKIPAES,
});
/** What the older module encrypts with, by the authentication; the first is what it begins with. */
const TYPES_OF: Readonly<Record<number, readonly number[]>> = {
  [DEFS.HF_WSKEY_AUTH_OPEN]: [DEFS.HF_WSKEY_ENCR_NONE],
  [DEFS.HF_WSKEY_AUTH_SHARED]: [DEFS.HF_WSKEY_ENCR_WEP],
  [DEFS.HF_WSKEY_AUTH_WPAPSK]: [DEFS.HF_WSKEY_ENCR_TKIP, DEFS.HF_WSKEY_ENCR_AES, DEFS.HF_WSKEY_ENCR_TKIPAES],
  [DEFS.HF_WSKEY_AUTH_WPA2PSK]: [DEFS.HF_WSKEY_ENCR_TKIP, DEFS.HF_WSKEY_ENCR_AES, DEFS.HF_WSKEY_ENCR_TKIPAES],
};

/** The newer module joins with either kind of WPA by itself. */
const NEWER: readonly number[] = [DEFS.HF_WSKEY_AUTH_OPEN, DEFS.HF_WSKEY_AUTH_WPAPSKWPA2PSK];

export const authenticationsFor = (one: NetworkInterfaceParas): Choice<number>[] =>
  AUTHENTICATIONS.filter(({ value }) => (isOlderModule(one) ? value in TYPES_OF : NEWER.includes(value)));

/** Only an access point offers two at once. */
export const encryptionTypesFor = (one: NetworkInterfaceParas): Choice<number>[] =>
  ENCRYPTION_TYPES.filter(
    ({ value }) =>
      TYPES_OF[one.encryption ?? -1]?.includes(value) && (isAccessPoint(one) || value !== DEFS.HF_WSKEY_ENCR_TKIPAES),
  );

/** Those between the limits; the older module also chooses by itself. */
export function channelsFor(one: NetworkInterfaceParas): Choice<number>[] {
  const { wirelessChannelMin: min, wirelessChannelMax: max } = limits;
  const channels = Array.from({ length: max - min + 1 }, (_, i) => min + i);
  return [
    ...(isOlderModule(one) ? [{ value: 0, text: 'NETWORK.VIEWS.CHANNEL_AUTOMATIC' }] : []),
    ...channels.map((value) => ({ value, text: `${value}` })),
  ];
}

/** The 802.11 modes of an access point, by the numbers that its module gives them. */
export const wifiModes = (numbers: Readonly<Record<string, number>>): Choice<number>[] =>
  choicesOf('NETWORK.DROPDOWN_MODE', numbers);

export const OLDER_MODES = wifiModes({
  B: DEFS.HF_WMOD_11B,
  BG: DEFS.HF_WMOD_11BG,
  BGN: DEFS.HF_WMOD_11BGN,
  G: DEFS.HF_WMOD_11G,
  N: DEFS.HF_WMOD_11N,
});
