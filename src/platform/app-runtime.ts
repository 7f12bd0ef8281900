import { Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { getPlatforms } from '@ionic/core/components';
import { platformCall } from './platform-error';

/** What the app runs on, and its end. */
@Injectable({ providedIn: 'root' })
export class AppRuntime {
  /** Runs as an installed app, with the phone's plug-ins. */
  readonly isNative = Capacitor.isNativePlatform();
  readonly os = Capacitor.getPlatform() as 'ios' | 'android' | 'web';

  /** The names by which the toolkit tells devices apart. */
  get platforms(): string[] {
    return getPlatforms();
  }

  /** Loads the page anew, or another one in its place. */
  reload(address?: string): void {
    if (address) location.assign(address);
    else location.reload();
  }

  /** A browser asks before people close or reload the page while this holds. */
  askBeforeEnd(isUnfinished: () => boolean): void {
    if (!this.isNative) addEventListener('beforeunload', (event) => isUnfinished() && event.preventDefault());
  }

  /** iOS lets no app end itself. */
  async exit(): Promise<void> {
    if (this.isNative) await platformCall('exit', () => App.exitApp());
    // One entry of the history belongs to the back key.
    else history.go(-2);
  }
}
