import { Family } from './family';
import { familyOfModel } from './family-of-model';

/** The switch for push messages: one for the app, one in each device's record. Stored and sent as it stands. */
export class PushNotificationsParas {
  /** Shortest time between two uploads of a device's descriptions. */
  static readonly SyncIntervalInSeconds = 1800;

  allowedByOS = true;
  available = true;
  enabled = false;
  /** Only in a device's record: Unix seconds of the last upload of its descriptions; unset to ask for a new one. */
  declare lastSyncTimestamp?: number;
}

const FAMILIES: (Family | undefined)[] = [Family.Medrix4, Family.MedrixMini, Family.Roder2, Family.Zuzud3];

/** Whether devices of this model, one of the `DEVICEMODEL_` constants, can send push messages. */
export const sendsPushMessages = (model: number): boolean => FAMILIES.includes(familyOfModel(model));
