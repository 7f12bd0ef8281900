import { Injectable, signal } from '@angular/core';

/** Whether the connected device takes settings: not over the cloud relay of a share without write right. */
@Injectable({ providedIn: 'root' })
export class WriteAccess {
  readonly granted = signal(true); // in the app: computed from the current device's connection and rights
}
