import { Injectable } from '@angular/core';
import { platformCall } from './platform-error';

/** Keeps large values that can be fetched again: the phone may clear them when it runs out of space. */
@Injectable({ providedIn: 'root' })
export class CacheStore {
  private opened?: Promise<IDBDatabase>;

  get<T>(key: string): Promise<T | undefined> {
    return this.run<T | undefined>('readonly', (store) => store.get(key));
  }

  async set(key: string, value: unknown): Promise<void> {
    await this.run('readwrite', (store) => store.put(value, key));
  }

  async remove(key: string): Promise<void> {
    await this.run('readwrite', (store) => store.delete(key));
  }

  private run<T>(mode: IDBTransactionMode, action: (store: IDBObjectStore) => IDBRequest): Promise<T> {
    return platformCall('cache', async () => {
      const transaction = (await this.open()).transaction('cache', mode);
      const request = action(transaction.objectStore('cache'));
      return new Promise<T>((resolve, reject) => {
        transaction.oncomplete = () => resolve(request.result);
        transaction.onabort = () => reject(transaction.error);
      });
    });
  }

  private open(): Promise<IDBDatabase> {
    this.opened ??= new Promise((resolve, reject) => {
      const request = indexedDB.open('cache');
      request.onupgradeneeded = () => request.result.createObjectStore('cache');
      request.onsuccess = () => {
        // A phone that clears the storage closes the database: the next call opens a new one.
        request.result.onclose = () => (this.opened = undefined);
        resolve(request.result);
      };
      request.onerror = () => reject(request.error);
    });
    this.opened.catch(() => (this.opened = undefined));
    return this.opened;
  }
}
