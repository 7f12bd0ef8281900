import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CURRENT_DEVICE } from '@app/services/current-device';

/** Whether the connected device takes settings: not over the cloud relay of a share without write right. */
@Injectable({ providedIn: 'root' })
export class WriteAccess {
  readonly granted = toSignal(inject(CURRENT_DEVICE).writable$, { initialValue: true });
}
