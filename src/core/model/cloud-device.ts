import type { PushNotificationsParas } from './push-notifications-paras';

/** What the owner of a shared cloud device lets another account do with it. */
export enum SharedDevicePermission {
  None = 0,
  Read = 1,
  Write = 16,
  ReadWrite = 17,
  View = 256,
}

/** Names of a device's resources, in their order, as the cloud puts them into push messages. */
export interface Descriptions {
  DosingPump: string[];
  Feedpause: string[];
  Feeder: string[];
  Flowsensor: string[];
  LevelControlAndLevelInput: string[];
  Maintenance: string[];
  Reminder: string[];
  Sensor: string[];
}

/** A device as the cloud keeps it. */
export interface ApiQuarvDevice {
  myQuarvID?: number;
  displayName?: string;
  productID?: number;
  serialNumber?: number;
  /** The owner's account name. */
  userName?: string;
  /** Only of devices that others share with the user. */
  permission?: SharedDevicePermission;
  pushNotificationsParas?: PushNotificationsParas;
  apiNotificationQuarvDevice?: { descriptions: Descriptions } | null;
}
