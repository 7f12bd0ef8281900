import { Injectable } from '@angular/core';
import { KeepAwake as Plugin } from '@capacitor-community/keep-awake';
import { platformCall } from './platform-error';

/** Keeps the screen on while the app is open. A browser can do it on secure pages only. */
@Injectable({ providedIn: 'root' })
export class KeepAwake {
  set(awake: boolean): Promise<void> {
    return platformCall('keep awake', () => (awake ? Plugin.keepAwake() : Plugin.allowSleep()));
  }
}
