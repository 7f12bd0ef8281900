import { Injectable, signal } from '@angular/core';

/** What the screens share for one run of the app. A restart begins anew. */
@Injectable({ providedIn: 'root' })
export class AppService {
  /** Names of the connected device and of its model; empty while none is connected. */
  readonly deviceName = signal('');
  readonly deviceModel = signal('');
}
