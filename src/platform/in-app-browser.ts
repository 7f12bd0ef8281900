import { Injectable } from '@angular/core';
import { Browser } from '@capacitor/browser';
import { onThisPlatform } from './on-this-platform';
import { platformCall } from './platform-error';

/** Shows web pages: over the app, or in the browser's next tab. */
@Injectable({ providedIn: 'root' })
export class InAppBrowser {
  private readonly show = onThisPlatform(
    () => (url: string) => Browser.open({ url }),
    () => async (url: string) => void window.open(url, '_blank', 'noopener'),
  );

  open(url: string): Promise<void> {
    return platformCall('in-app browser', () => this.show(url));
  }
}
