/*
 * Gives the device its wifi and cable settings and simulates how it joins the networks again. The
 * settings are written once at the start. After that, a write to either command code works out the
 * current addresses from what the device then holds and restarts its network, and the report tells
 * how often that happened.
 */
import type { Feature, Parameter, Value } from '../device-types';

// 192.168.1.50 and 10.0.0.5
const GIVEN_ADDRESS = 0xc0a80132;
const GIVEN_TO_CABLE = 0x0a000005;

/** A client of the owner's network, and an access point. */
const WIFI_MODULE: Partial<Record<Parameter, Value>> = {
  WIFI_STA_CURRENTIP: GIVEN_ADDRESS,
  WIFI_CONNECTIONSTATE: 137,
  WIFI_MODE: 3,
  WIFI_DHCP: 1,
  WIFI_STA_AUTH_MODE: 4,
  WIFI_STA_SSID: 'Reef',
  WIFI_STA_PASSPHRASE: 'kelp-forest',
  WIFI_AP_AUTH_MODE: 4,
  WIFI_AP_SSID: 'Controller',
  WIFI_AP_PASSPHRASE: 'tide-pool',
  WIFI_AP_IPA_ADDR: 0xc0a80401, // 192.168.4.1
  WIFI_AP_IPA_SUBNET: 0xffffff00,
  WIFI_WIFIMODE_BGN: 3,
  WIFI_WIFICHANNEL: 6,
  WIFI_WEBINTERFACEADMIN: 'sea-urchin',
  WIFI_ETH_DHCP: 1,
};

/** A client with a password that needs both of its halves. */
const OLDER_WIFI_MODULE: Partial<Record<Parameter, Value>> = {
  HF_WIFIENABLED: 1,
  HF_STADHCP: 1,
  HF_STAIP: '192.168.1.50',
  HF_STAGATEWAYIP: '192.168.1.1',
  HF_STAMASK: '255.255.255.0',
  HF_STASSID: 'Reef',
  HF_STAAUTH: 3,
  HF_STAENCRYPTION: 3,
  HF_STASECKEY1: 'a-kelp-forest-of-the-cold-oceans',
  HF_STASECKEY2: '-is-deep',
  HF_APAUTH: 3,
  HF_APENCRYPTION: 3,
  HF_APSECKEY1: 'tide-pool',
  HF_APSECKEY2: '',
  HF_ADMINPASSWORD: 'sea-urchin',
};

/**
 * Numeric addresses hold one part in each byte, the first in the highest.
 */
const CABLE: Partial<Record<Parameter, Value>> = {
  CURRENTIP: GIVEN_TO_CABLE,
  DEFGW: 0x0a000001,
  NETMASK: 0xffffff00,
  DNS_SERVERIP: 0x0a000001,
  NTP_SERVERIP: 0xc0a80101, // 192.168.1.1
  NTP_SERVERDOMAIN: 'time.example',
  NTP_INTERVAL: 60,
  WEBSERVERPORT: 80,
  WEBSERVERADMINPW: 'admin',
  WEBSERVERGUESTPW: 'guest',
  EXTERNALWEBADDRESS: 'reef.example',
  WEBCAM_ADDRESS1: `http://camera.example/${'a'.repeat(42)}`,
  WEBCAM_ADDRESS2: 'b'.repeat(36),
};

/** How the device joins its networks. It does so anew when it is told, and leaves them for a moment. */
export const network: Feature = (device) => {
  for (const settings of [WIFI_MODULE, OLDER_WIFI_MODULE, CABLE])
    for (const [parameter, value] of Object.entries(settings)) device.set(device.code(parameter as Parameter), value);
  // On these devices a restart finds this address and prefers it to that of the cable.
  if (device.code('HF_CONFIG') >= 0) device.set(device.code('LOCALIP'), GIVEN_ADDRESS);

  let restarts = 0;
  const restart = () => {
    restarts++;
    const usesDhcp = device.get(device.code('WIFI_DHCP'));
    // A fixed address counts only while DHCP is off, and reads 0 if none was set.
    const address = usesDhcp ? GIVEN_ADDRESS : (device.get(device.code('WIFI_STA_IPA_ADDR')) ?? 0);
    device.set(device.code('WIFI_STA_CURRENTIP'), address);
    // An address of 0 counts as not set, like a missing one.
    device.set(device.code('CURRENTIP'), device.get(device.code('LOCALIP')) || GIVEN_TO_CABLE);
    // This comes last, so that the new addresses are already stored when the network restarts.
    device.restartNetwork();
  };
  // Both read as 0, and writing any value restarts, because the value is not looked at.
  for (const parameter of ['UPDATECOMMUNICATIONSETTINGS', 'HF_CONFIG'] as const)
    device.define(device.code(parameter), () => 0, restart);
  device.report('networkRestarts', () => restarts);
};
