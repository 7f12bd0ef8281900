import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { PushNotifications } from '@capacitor/push-notifications';
import { NO_LIMIT, platformCall } from './platform-error';

/** The push messages that the phone shows for this app. A browser gets none. */
@Injectable({ providedIn: 'root' })
export class PushMessages {
  readonly isAvailable = Capacitor.isNativePlatform();

  /** Whether people want them; the system asks them the first time. */
  async askPermission(): Promise<boolean> {
    const known = await platformCall('permission for messages', () => PushNotifications.checkPermissions());
    if (known.receive === 'granted') return true;
    const ask = () => PushNotifications.requestPermissions();
    return (await platformCall('ask for messages', ask, NO_LIMIT)).receive === 'granted';
  }

  /** Where messages for this phone are sent to. */
  async token(): Promise<string> {
    let told!: (token: string) => void;
    let failed!: (error: Error) => void;
    const token = new Promise<string>((resolve, reject) => ([told, failed] = [resolve, reject]));
    const listeners = await Promise.all([
      PushNotifications.addListener('registration', ({ value }) => told(value)),
      PushNotifications.addListener('registrationError', ({ error }) => failed(new Error(error))),
    ]);
    try {
      return await platformCall('address for messages', () => PushNotifications.register().then(() => token));
    } finally {
      for (const listener of listeners) void listener.remove();
    }
  }

  /** From now on there are none, until `token` is called again. */
  async unregister(): Promise<void> {
    await platformCall('end of messages', () => PushNotifications.unregister());
  }

  /** Android lets people choose for each channel how its messages are told. Other systems have none. */
  async createChannel(id: string, name: string): Promise<void> {
    const channel = { id, name, description: name, visibility: 1 } as const;
    await platformCall('channel for messages', () => PushNotifications.createChannel(channel));
  }
}
