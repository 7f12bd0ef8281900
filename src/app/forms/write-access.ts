import { inject, Injectable } from '@angular/core';
import { CURRENT_DEVICE } from '@app/services/current-device';

/** Whether the connected device takes settings: not over the cloud relay of a share without write right. */
@Injectable({ providedIn: 'root' })
export class WriteAccess {
  private readonly currentDevice = inject(CURRENT_DEVICE);

  /** Holds for the time of a connection, and every page is built anew with the next one. */
  granted(): boolean {
    return this.currentDevice.get()?.isWritable() !== false;
  }
}
