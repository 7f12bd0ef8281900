import { Injectable } from '@angular/core';
import { StatusBar as Plugin, Style } from '@capacitor/status-bar';
import { platformCall } from './platform-error';

/** The phone's own bar above an installed app. */
@Injectable({ providedIn: 'root' })
export class StatusBar {
  /** Dark signs on light ground or the other way round, as the phone's theme is. */
  followTheme(): Promise<void> {
    return platformCall('status bar', () => Plugin.setStyle({ style: Style.Default }));
  }
}
