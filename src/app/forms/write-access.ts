import { inject, Injectable, type Provider } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CURRENT_DEVICE } from '@app/services/current-device';

/** Whether the connected device takes settings: not over the cloud relay of a share without write right. */
@Injectable({ providedIn: 'root' })
export class WriteAccess {
  readonly granted = toSignal(inject(CURRENT_DEVICE).writable$, { initialValue: true });
}

/** For pages whose settings the app itself keeps: the right to write to a device is nothing to them. */
export const NO_DEVICE_NEEDED: Provider = { provide: WriteAccess, useValue: { granted: () => true } };
