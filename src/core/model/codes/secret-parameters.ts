import type { Family } from '../family';
import { codeOfParameter } from './generic-code-map';

/** What opens a device, a network or an account: left out of logs, crash reports and stored values. */
const SECRET_PARAMETERS = [
  'PIN',
  'MYQUARV_SECURITYKEY',
  'WIFI_STA_PASSPHRASE',
  'WIFI_AP_PASSPHRASE',
  'WIFI_WEBINTERFACEADMIN',
  'SMTP_PASSWORD',
  'HF_ADMINPASSWORD',
  'HF_STASECKEY1',
  'HF_STASECKEY2',
  'HF_APSECKEY1',
  'HF_APSECKEY2',
  'WEBSERVERADMINPW',
  'WEBSERVERGUESTPW',
];

export function isSecretCode(family: Family, code: number): boolean {
  return code >= 0 && SECRET_PARAMETERS.some((parameter) => codeOfParameter(family, parameter) === code);
}
