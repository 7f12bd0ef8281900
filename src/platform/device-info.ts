import { Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import { Device } from '@capacitor/device';
import { onThisPlatform } from './on-this-platform';
import { platformCall, PlatformError } from './platform-error';

export interface Phone {
  manufacturer: string;
  model: string;
  /** Name and version. */
  os: string;
  webView: string;
}

/** What an installed app knows of itself and its phone. A browser tells neither. */
@Injectable({
  providedIn: 'root',
  useFactory: () =>
    onThisPlatform<DeviceInfo>(
      () => new NativeDeviceInfo(),
      () => new BrowserDeviceInfo(),
    ),
})
export abstract class DeviceInfo {
  abstract appVersion(): Promise<string>;
  abstract phone(): Promise<Phone>;
}

const OS_NAMES: Record<string, string> = { ios: 'iOS', android: 'Android' };

class NativeDeviceInfo implements DeviceInfo {
  async appVersion(): Promise<string> {
    return (await platformCall('app version', () => App.getInfo())).version;
  }

  async phone(): Promise<Phone> {
    const info = await platformCall('device info', () => Device.getInfo());
    const { manufacturer, model, platform, osVersion, webViewVersion } = info;
    return { manufacturer, model, os: `${OS_NAMES[platform] ?? platform} ${osVersion}`, webView: webViewVersion };
  }
}

class BrowserDeviceInfo implements DeviceInfo {
  appVersion = () => unknown('app version');
  phone = () => unknown('device info');
}

const unknown = (name: string) =>
  Promise.reject(new PlatformError('unsupported', `${name}: only an installed app knows`));
