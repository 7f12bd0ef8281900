import { Injectable, inject } from '@angular/core';
import { isSecretCode } from '@core/model/codes/secret-parameters';
import type { QuarvDevice } from '@core/model/quarv-device';
import { CacheStore } from '@platform/cache-store';

const keyOf = (id: number) => `deviceValues${id}`;

/** Keeps the values that each device of the list had when it was last connected, without its passwords. */
@Injectable({ providedIn: 'root' })
export class DeviceValues {
  private readonly store = inject(CacheStore);

  keep(id: number, device: QuarvDevice): Promise<void> {
    const values = device.getParas().filter(({ code = -1 }) => !isSecretCode(device.family, code));
    return this.done(this.store.set(keyOf(id), values));
  }

  forget(id: number): Promise<void> {
    return this.done(this.store.remove(keyOf(id)));
  }

  /** Nothing depends on these values: a phone without room for them is no failure. */
  private done(change: Promise<void>): Promise<void> {
    return change.catch((error: unknown) => console.warn(error));
  }
}
