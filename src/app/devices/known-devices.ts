import { inject, Injectable } from '@angular/core';
import { QuarvStorage } from '@app/services/storage';
import type { KnownDevice } from '@core/model/known-device';
import { DeviceCipher } from './device-cipher';

const keyOf = (id: number) => `knownDevice.${id}`;

/** What the next start needn't ask the devices of the list. It stays on this phone. */
@Injectable({ providedIn: 'root' })
export class KnownDevices {
  private readonly storage = inject(QuarvStorage);
  private readonly cipher = inject(DeviceCipher);
  /** One of them may still be connected. */
  private readonly removed = new Set<number>();

  async load(id?: number): Promise<KnownDevice | undefined> {
    if (id === undefined) return undefined;
    this.removed.delete(id);
    const stored = await this.storage.get<string>(keyOf(id));
    return stored ? this.cipher.decrypt<KnownDevice>(stored).catch(() => undefined) : undefined;
  }

  /** Not readable: through the cloud, a device can be reached by its numbers alone. */
  async keep(id?: number, known?: KnownDevice): Promise<void> {
    if (id === undefined || !known) return;
    const text = await this.cipher.encrypt(known);
    if (!this.removed.has(id)) await this.storage.set(keyOf(id), text);
  }

  forget(id: number): void {
    this.removed.add(id);
    void this.storage.remove(keyOf(id));
  }
}
