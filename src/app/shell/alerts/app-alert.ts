import type { PageName } from '@app/feature/tile-kind';

/** From the worst to the least: alarms, warnings and hints. */
export const ALERT_COLORS = ['danger', 'warning', 'info'] as const;
export type AlertColor = (typeof ALERT_COLORS)[number];

/** The type of the alert that tells of newer firmware for the device. */
export const NEW_FIRMWARE = 'newDeviceFirmware';

/** What an alert of the device can be about. */
export type DeviceAlertType =
  | 'dosingPump'
  | 'feeder'
  | 'flowSensor'
  | 'ionw'
  | 'khw'
  | 'levelControl'
  | 'mxbcom'
  | 'powercut'
  | 'reminder'
  | 'sensor';

/** Something that people should know of: of the connected device, or of the app itself. */
export interface AppAlert {
  /** What it is about. There is one alert of the app for each type. */
  readonly type: string;
  readonly color: AlertColor;
  readonly title: string;
  readonly message: string;
  /** Which pump, sensor … of the device it is about. */
  readonly resourceIndex?: number;
  /** The page that a tap on an alert of the app opens. */
  readonly linkPage?: PageName;
  /** An alert of the app that outlives the connection to the device. */
  readonly global?: boolean;
}
