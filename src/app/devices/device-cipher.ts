import { Injectable, inject } from '@angular/core';
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { bytesToHex, bytesToUtf8, hexToBytes, managedNonce, randomBytes, utf8ToBytes } from '@noble/ciphers/utils.js';
import { defer, firstValueFrom, retry } from 'rxjs';
import { ProtectedStore } from '@platform/protected-store';

const KEY_NAME = 'devicesKey';
const cipher = managedNonce(xchacha20poly1305);

export const seal = (key: Uint8Array, value: unknown): string =>
  bytesToHex(cipher(key).encrypt(utf8ToBytes(JSON.stringify(value))));

/** Fails when it was sealed with another key, or is damaged. */
export const open = <T>(key: Uint8Array, text: string): T =>
  JSON.parse(bytesToUtf8(cipher(key).decrypt(hexToBytes(text))));

/** Enciphers records that hold passwords, with a key that this installation has made for itself. */
@Injectable({ providedIn: 'root' })
export class DeviceCipher {
  private readonly store = inject(ProtectedStore);
  private key?: Promise<Uint8Array>;

  async encrypt(value: unknown): Promise<string> {
    // A key that can't be read any more opens nothing: what is stored from now on gets a new one.
    this.key ??= this.storedKey().catch(() => this.newKey());
    this.key.catch(() => (this.key = undefined));
    return seal(await this.key, value);
  }

  async decrypt<T>(text: string): Promise<T> {
    const key = await this.storedKey();
    const value = open<T>(key, text);
    this.key = Promise.resolve(key);
    return value;
  }

  private async storedKey(): Promise<Uint8Array> {
    const read = defer(() => this.store.get(KEY_NAME)).pipe(retry({ count: 2, delay: 300 }));
    const stored = await firstValueFrom(read);
    if (!stored) throw new Error('no key for the devices');
    return hexToBytes(stored);
  }

  private async newKey(): Promise<Uint8Array> {
    const key = randomBytes(32);
    await this.store.set(KEY_NAME, bytesToHex(key));
    return key;
  }
}
