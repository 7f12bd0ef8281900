/*
 * Lists, for three kinds of network hardware, which parameter codes carry which fields of the
 * network record and how each value is converted in both directions. Small builders make the
 * common rows, and rows written out in full cover codes that hold two fields or fields that need
 * two codes. networkKindOf picks the table for a device. Passwords stand apart from the other
 * settings, and each kind names the code that puts written settings into effect.
 */
import type { CodeRow } from '@app/feature/code-row';
import { packed } from '@app/feature/packed';
import type { Together } from '@app/feature/together';
import { textInHalves } from '@app/feature/text-in-halves';
import { BinaryHelpers } from '@core/model/byte-helpers';
import { CodeParaType } from '@core/model/codes/codes-paras';
import type { Parameter } from '@core/model/codes/parameter';
import { hasWifiFirmware } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import { isValidIp } from '@core/model/validation-predicates';
import { ESPChipModel } from '@core/model/wifi-module';
import { EMPTY_NETWORK, type NetworkField, type NetworkPagePara, UNTOLD } from './network-model';
import { fromBytes, toBytes } from './wifi-text';

type Row = CodeRow<NetworkPagePara>;

const { STRING, INTEGER_UNSIGNED } = CodeParaType;

/** With one person's half of these and another's nobody would reach the device any more. */
export const TOGETHER: Together<NetworkPagePara> = [
  ['sta_active', 'ap_active', 'eth_mode'],
  ['sta_ssid', 'sta_encryption', 'sta_passphrase'],
  ['sta_dhcp', 'sta_ipa_addr', 'sta_ipa_subnet', 'sta_ipa_gw'],
  ['eth_dhcp', 'eth_ipa_addr', 'eth_ipa_subnet', 'eth_ipa_gw'],
];

/** As devices differ by what connects them. */
export interface NetworkKind {
  /**
   * The record before anything is read, with UNTOLD in the password fields that this kind has rows
   * for.
   */
  readonly empty: NetworkPagePara;
  readonly adminUser: string;
  /** Written last, since some devices don't tell the old ones. */
  readonly passwords: readonly Row[];
  readonly tellsPasswords: boolean;
  readonly settings: readonly Row[];
  /** Lets the device join its networks anew, with what was written before. */
  readonly apply: { readonly code: Parameter; readonly data: number };
}

const flag = (code: Parameter, field: NetworkField): Row => ({ code, field, as: 'flag' });
const text = (code: Parameter, field: NetworkField): Row => ({ code, type: STRING, field });
/** By which addresses the device goes. It may restart while they are being written: so it gets this behind them. */
const dhcp = (code: Parameter, field: NetworkField): Row => ({ ...flag(code, field), meanwhile: {} });
const textOf = (record: NetworkPagePara, field: NetworkField): string => String(record[field] ?? '');

/** A word with the first number of the address in its highest byte. */
const address = (code: Parameter, field: NetworkField, when?: Row['when']): Row => ({
  code,
  when,
  fields: [field],
  read: ({ dataUnsigned = 0 }) => ({ [field]: BinaryHelpers.long2ip(dataUnsigned) }),
  write: (record) => BinaryHelpers.ip2long(textOf(record, field)),
});

/** The name or the key of a network. */
const wifiText = (code: Parameter, field: NetworkField): Row => ({
  code,
  type: STRING,
  fields: [field],
  read: ({ stringData = '' }) => ({ [field]: fromBytes(stringData) }),
  // Has to stay the reverse of the read above, or a name would come back changed after it is
  // saved.
  write: (record) => toBytes(textOf(record, field)),
});

/**
 * Gives the passphrases in halves the same conversion that wifiText uses; the webcam address goes
 * without it.
 */
const UTF8 = { toBytes, fromBytes };

const hasLan = (device: QuarvDevice): boolean => device.espChipModel === ESPChipModel.CHIP_ESP32;
/**
 * The device's own firmware and that of its Wi-Fi module both have to be new enough; if either is
 * too old, the second DNS row is left out.
 */
const hasSecondDns = ({ family, firmwareVersion, wifiFirmwareVersion }: QuarvDevice): boolean =>
  supports({ family, firmwareVersion }, 'network', 'dns2SupportedMinFirmware') &&
  supports({ family, firmwareVersion: wifiFirmwareVersion }, 'network', 'dns2SupportedMinWiFiFirmware');

/**
 * The rows for the cable interface depend on hasLan, so they apply only to devices with the ESP32
 * chip.
 */
const WIFI_MODULE: NetworkKind = {
  empty: { ...EMPTY_NETWORK, WebinterfaceAdminPW: UNTOLD, sta_passphrase: UNTOLD, ap_passphrase: UNTOLD },
  adminUser: 'admin',
  tellsPasswords: true,
  passwords: [
    text('WIFI_WEBINTERFACEADMIN', 'WebinterfaceAdminPW'),
    wifiText('WIFI_STA_PASSPHRASE', 'sta_passphrase'),
    wifiText('WIFI_AP_PASSPHRASE', 'ap_passphrase'),
  ],
  settings: [
    address('WIFI_STA_CURRENTIP', 'sta_currentIP'),
    { code: 'WIFI_FIRMWAREVERSION', field: 'wifiFirmwareVersion' },
    {
      code: 'WIFI_CONNECTIONSTATE',
      fields: ['eth_available'],
      // Tests a single bit: 128 and 130 give true, 127 and a missing value give false. Without a
      // write function the row is for reading only.
      read: ({ data = 0 }) => ({ eth_available: (data & 128) > 0 }),
    },
    { code: 'WIFI_MODE', ...packed<NetworkPagePara>({ sta_active: 0, ap_active: 1 }) },
    dhcp('WIFI_DHCP', 'sta_dhcp'),
    { code: 'WIFI_STA_AUTH_MODE', field: 'sta_encryption' },
    address('WIFI_STA_IPA_ADDR', 'sta_ipa_addr'),
    address('WIFI_STA_IPA_SUBNET', 'sta_ipa_subnet'),
    address('WIFI_STA_IPA_GW', 'sta_ipa_gw'),
    address('WIFI_STA_IPA_DNS', 'sta_ipa_dns'),
    wifiText('WIFI_STA_SSID', 'sta_ssid'),
    { code: 'WIFI_AP_AUTH_MODE', field: 'ap_encryption' },
    flag('WIFI_AP_SSID_HIDDEN', 'ap_ssid_hidden'),
    wifiText('WIFI_AP_SSID', 'ap_ssid'),
    address('WIFI_AP_IPA_ADDR', 'ap_ipa_addr'),
    address('WIFI_AP_IPA_SUBNET', 'ap_ipa_subnet'),
    { code: 'WIFI_WIFIMODE_BGN', field: 'phy_mode' },
    { code: 'WIFI_WIFICHANNEL', field: 'phy_ap_channel' },
    address('WIFI_STA_IPA_DNS2', 'sta_ipa_dns2', hasSecondDns),
    address('WIFI_ETH_CURRENTIP', 'eth_currentIP', hasLan),
    { ...flag('WIFI_ETH_MODE', 'eth_mode'), when: hasLan },
    { ...dhcp('WIFI_ETH_DHCP', 'eth_dhcp'), when: hasLan },
    address('WIFI_ETH_IPA_ADDR', 'eth_ipa_addr', hasLan),
    address('WIFI_ETH_IPA_SUBNET', 'eth_ipa_subnet', hasLan),
    address('WIFI_ETH_IPA_GW', 'eth_ipa_gw', hasLan),
    address('WIFI_ETH_IPA_DNS1', 'eth_ipa_dns1', hasLan),
    address('WIFI_ETH_IPA_DNS2', 'eth_ipa_dns2', hasLan),
  ],
  apply: { code: 'UPDATECOMMUNICATIONSETTINGS', data: 0 },
};

/** Addresses are texts there. */
const addressText = (code: Parameter, field: NetworkField): Row => ({
  code,
  type: STRING,
  fields: [field],
  read: ({ stringData = '' }) => ({ [field]: stringData }),
  // Spaces around a typed address are cut off, as the text goes to the device as it stands.
  write: (record) => textOf(record, field).trim(),
});

/**
 * Builds on the defaults of the newer module. No row here carries ap_ssid, so the name set in
 * empty is the one the record keeps.
 */
const OLDER_WIFI_MODULE: NetworkKind = {
  // Its access point has a name for ever.
  empty: { ...WIFI_MODULE.empty, ap_ssid: 'QUARV-RODER2' },
  adminUser: 'admin',
  tellsPasswords: true,
  passwords: [
    text('HF_ADMINPASSWORD', 'WebinterfaceAdminPW'),
    ...textInHalves<NetworkPagePara>('sta_passphrase', 32, ['HF_STASECKEY1', 'HF_STASECKEY2'], UTF8),
    ...textInHalves<NetworkPagePara>('ap_passphrase', 32, ['HF_APSECKEY1', 'HF_APSECKEY2'], UTF8),
  ],
  settings: [
    { code: 'HF_WIFIENABLED', field: 'wifiEnabled' },
    dhcp('HF_STADHCP', 'sta_dhcp'),
    {
      code: 'HF_ISAP',
      fields: ['sta_active', 'ap_active'],
      // One number decides both, so exactly one of the two is true: 1 means the access point, and
      // anything else, even a missing value, means the station.
      read: ({ data }) => ({ sta_active: data !== 1, ap_active: data === 1 }),
      // Only ap_active counts, giving 1 or 0; a change to sta_active alone would not alter what is
      // written.
      write: ({ ap_active }) => Number(ap_active),
    },
    flag('HF_APHIDDENSSID', 'ap_ssid_hidden'),
    addressText('HF_STAIP', 'sta_ipa_addr'),
    addressText('HF_STAGATEWAYIP', 'sta_ipa_gw'),
    addressText('HF_STAMASK', 'sta_ipa_subnet'),
    wifiText('HF_STASSID', 'sta_ssid'),
    { code: 'HF_STAAUTH', field: 'sta_encryption' },
    { code: 'HF_STAENCRYPTION', field: 'sta_encryptiontype' },
    { code: 'HF_APAUTH', field: 'ap_encryption' },
    { code: 'HF_APENCRYPTION', field: 'ap_encryptiontype' },
    { code: 'HF_WIFIMODE', field: 'phy_mode' },
    { code: 'HF_WIFICHANNEL', field: 'phy_ap_channel' },
    address('LOCALIP', 'sta_currentIP'),
  ],
  apply: { code: 'HF_CONFIG', data: 1 },
};

/**
 * The wired addresses use the sta_ fields here, and the eth_ fields have no rows. The passwords
 * are not told by the device, so they stay UNTOLD after reading.
 */
const CABLE: NetworkKind = {
  empty: { ...EMPTY_NETWORK, WebinterfaceAdminPW: UNTOLD, WebinterfaceGuestPW: UNTOLD },
  adminUser: 'Admin',
  tellsPasswords: false,
  passwords: [text('WEBSERVERADMINPW', 'WebinterfaceAdminPW'), text('WEBSERVERGUESTPW', 'WebinterfaceGuestPW')],
  settings: [
    {
      // No address stands for DHCP.
      code: 'LOCALIP',
      meanwhile: {},
      fields: ['sta_dhcp', 'sta_ipa_addr'],
      // A word of 0 sets sta_dhcp; any other value clears it and is shown as the address.
      read: ({ dataUnsigned = 0 }) => ({ sta_dhcp: !dataUnsigned, sta_ipa_addr: BinaryHelpers.long2ip(dataUnsigned) }),
      // With DHCP on, 0 is written whatever address the record still holds, so the two can't
      // contradict each other on the device.
      write: (record) => (record.sta_dhcp ? 0 : BinaryHelpers.ip2long(textOf(record, 'sta_ipa_addr'))),
    },
    address('DEFGW', 'sta_ipa_gw'),
    address('NETMASK', 'sta_ipa_subnet'),
    address('DNS_SERVERIP', 'sta_ipa_dns'),
    // Of the two, the device goes by the address.
    {
      code: 'NTP_SERVERIP',
      fields: ['ntpHost'],
      read: ({ dataUnsigned = 0 }) => ({ ntpHost: BinaryHelpers.long2ip(dataUnsigned) }),
      write: (record) => (hasAddress(record) ? BinaryHelpers.ip2long(textOf(record, 'ntpHost')) : 0),
    },
    {
      code: 'NTP_SERVERDOMAIN',
      type: STRING,
      fields: ['ntpHost'],
      // A host already in the record wins, and the domain fills in only where that is empty. The
      // address row therefore has to stay ahead of this one.
      read: ({ stringData = '' }, { ntpHost }) => ({ ntpHost: ntpHost || stringData }),
      write: (record) => (hasAddress(record) ? '' : textOf(record, 'ntpHost').trim()),
    },
    { code: 'NTP_INTERVAL', type: INTEGER_UNSIGNED, field: 'ntp_interval' },
    { code: 'TIMEZONE', field: 'ntp_timezone' },
    { code: 'WEBSERVERPORT', type: INTEGER_UNSIGNED, field: 'WebinterfacePort' },
    text('EXTERNALWEBADDRESS', 'external_web_address'),
    ...textInHalves<NetworkPagePara>('WebinterfaceWebcamAddress', 64, ['WEBCAM_ADDRESS1', 'WEBCAM_ADDRESS2']),
    address('CURRENTIP', 'sta_currentIP'),
  ],
  apply: { code: 'UPDATECOMMUNICATIONSETTINGS', data: 0 },
};

/**
 * Declared below the table that uses it, which works because the write functions run only after
 * the module has loaded. A null or missing host counts as no address.
 */
const hasAddress = ({ ntpHost }: NetworkPagePara): boolean => isValidIp((ntpHost ?? '').trim());

export const NETWORK_KINDS = { WIFI_MODULE, OLDER_WIFI_MODULE, CABLE };

/** Which Wi-Fi module a Roder2 has is known once it is connected. */
export function networkKindOf(device: QuarvDevice): NetworkKind {
  // The family is checked first, so a Medrix3 gets the cable table without a look at any Wi-Fi
  // firmware. Every other family ends up with one of the two Wi-Fi tables.
  if (device.family === Family.Medrix3) return CABLE;
  return hasWifiFirmware(device) ? WIFI_MODULE : OLDER_WIFI_MODULE;
}
