import { CloudError } from './cloud-client';

const ERRORS: Record<number, string> = {
  911: 'ERROR_WRITING_SECURITY_KEY',
  912: 'ERROR_OFFLINE',
  913: 'ERROR_DATABASE',
  915: 'ERROR_WRONG_SECURITY_KEY',
};

/**
 * Why a device could not be added to the account, as a text's key. It takes two calls: "setQuarvDeviceSecurityKey" gives the
 * device a new key, which the user reads there, and "getQuarvDeviceSecurityKey" proves with it that the device is theirs.
 */
export function securityKeyError(failure: unknown): string {
  const error = (failure instanceof CloudError && ERRORS[failure.status]) || 'ERROR_UNKNOWN';
  return `DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_FAILED.${error}`;
}
