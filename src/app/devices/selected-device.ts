import type { ManagedDevice } from '@core/model/managed-device';
import type { QuarvDevice } from '@core/model/quarv-device';

/** A device on its way to being connected. Each stage of the selection hands it on to the next. */
export interface SelectedDevice {
  readonly quarvDeviceProvider: QuarvDevice;
  readonly quarvDeviceConnection: ManagedDevice;
  /** Names of the device and of its model, as people see them. */
  readonly deviceName: string;
  readonly deviceModel: string;
  /** Four digits; "0000": the device has no PIN. Known after the second stage. */
  readonly securityPINString?: string;
}

/** Why a selection ended without a connection. Whatever else it fails with counts as `UNKNOWN`. */
export enum ERROR_DEVICE {
  NO_DEVICE_SELECTED = 'NO_DEVICE_SELECTED',
  /** It is of another model than the user has chosen. */
  DEVICE_WRONG = 'DEVICE_WRONG',
  /** Its firmware is too old for this app. */
  DEVICE_SYSTEM_REQUIREMENTS_ERROR = 'DEVICE_SYSTEM_REQUIREMENTS_ERROR',
  /** Its Wi-Fi module is giving it new firmware. */
  BEING_UPDATED = 'BEING_UPDATED',
  /** A browser can't reach it. */
  APP_NEEDED = 'APP_NEEDED',
  CONNECT_TIMEOUT = 'CONNECT_TIMEOUT',
  UNKNOWN = 'UNKNOWN',
}
