import { BinaryHelpers } from '@core/model/byte-helpers';
import { ApiAuth } from '@core/model/wifi-module';
import type { Feature, Parameter, Value } from './device-types';
import { ADDRESS_AT_HOME, isKeyOf } from './home-networks';

/** Where a device can be reached by the Wi-Fi that it is in, and by its own. */
export interface Reach {
  accessPoint?: { ssid: string; key: string };
  address?: string;
}

const CLIENT = 1;
const ACCESS_POINT = 2;
/** Milliseconds from the command until the settings hold. */
const JOINING = 3000;

/** Names and keys of networks are kept by their bytes. */
const utf8 = (value: Value | undefined) => Buffer.from(String(value), 'latin1').toString();

/**
 * The network of a device that comes out of its box: there is its own access point, until it is told to join another network.
 * With a wrong name or key it is nowhere then.
 */
export const newDevice: Feature = (device) => {
  const get = (parameter: Parameter) => device.get(device.code(parameter));
  const number = Number(get('MYQUARV_ID')) & 0xffffff;
  const { authPassphrase } = new ApiAuth();
  const settings: Partial<Record<Parameter, Value>> = {
    WIFI_MODE: ACCESS_POINT,
    WIFI_DHCP: 1,
    WIFI_AP_AUTH_MODE: 4,
    WIFI_AP_SSID: `DUZUDORU-${number.toString(16).toUpperCase().padStart(6, '0')}`,
    WIFI_AP_PASSPHRASE: authPassphrase,
    WIFI_AP_IPA_ADDR: BinaryHelpers.ip2long('192.168.4.1'),
    WIFI_WEBINTERFACEADMIN: authPassphrase,
  };
  for (const [parameter, value] of Object.entries(settings)) device.set(device.code(parameter as Parameter), value);

  const told = (): Reach => {
    const mode = Number(get('WIFI_MODE'));
    const isHome = mode & CLIENT && isKeyOf(utf8(get('WIFI_STA_SSID')), utf8(get('WIFI_STA_PASSPHRASE')));
    const address = get('WIFI_DHCP') ? ADDRESS_AT_HOME : BinaryHelpers.long2ip(Number(get('WIFI_STA_IPA_ADDR')));
    return {
      ...(mode & ACCESS_POINT && {
        accessPoint: { ssid: utf8(get('WIFI_AP_SSID')), key: utf8(get('WIFI_AP_PASSPHRASE')) },
      }),
      ...(isHome && { address }),
    };
  };
  let reach = told();
  device.report('reach', () => reach);
  device.define(
    device.code('UPDATECOMMUNICATIONSETTINGS'),
    () => 0,
    () => {
      device.restartNetwork();
      setTimeout(() => (reach = told()), JOINING).unref();
    },
  );
};
