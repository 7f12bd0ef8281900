import { inject, Injectable } from '@angular/core';
import { SecureStoragePlugin } from 'capacitor-secure-storage-plugin';
import { KeyValueStore } from './key-value-store';
import { onThisPlatform } from './on-this-platform';
import { platformCall } from './platform-error';

/** Keeps secrets where the phone protects them. A browser has no such place and keeps them with the other values. */
@Injectable({
  providedIn: 'root',
  useFactory: () =>
    onThisPlatform<ProtectedStore>(
      () => new NativeProtectedStore(),
      () => inject(KeyValueStore),
    ),
})
export abstract class ProtectedStore {
  abstract get(name: string): Promise<string | undefined>;
  abstract set(name: string, text: string): Promise<void>;
  abstract remove(name: string): Promise<void>;
}

class NativeProtectedStore implements ProtectedStore {
  get(name: string): Promise<string | undefined> {
    return platformCall('read secret', async () =>
      (await this.has(name)) ? (await SecureStoragePlugin.get({ key: name })).value : undefined,
    );
  }

  async set(name: string, text: string): Promise<void> {
    await platformCall('store secret', () => SecureStoragePlugin.set({ key: name, value: text }));
  }

  async remove(name: string): Promise<void> {
    await platformCall('remove secret', async () => {
      if (await this.has(name)) await SecureStoragePlugin.remove({ key: name });
    });
  }

  /** Asked first, since the plug-in fails in the same way for a missing secret and for one that it cannot read. */
  private async has(name: string): Promise<boolean> {
    return (await SecureStoragePlugin.keys()).value.includes(name);
  }
}
