import { Injectable } from '@angular/core';
import { AndroidSettings, IOSSettings, NativeSettings } from 'capacitor-native-settings';
import { platformCall } from './platform-error';

/** The phone's own settings. A browser can't open them. */
@Injectable({ providedIn: 'root' })
export class PhoneSettings {
  /** An iPhone may only be asked for the app's own page, from which "back" leads to the others. */
  async openWifi(): Promise<void> {
    await platformCall('phone settings', () =>
      NativeSettings.open({ optionAndroid: AndroidSettings.Wifi, optionIOS: IOSSettings.App }),
    );
  }
}
