import { platformCall } from './platform-error';

const NAME = 'records';

/**
 * Keeps what is too much for the `KeyValueStore`, as years of readings: records of any kind and size by their keys, which are
 * read and removed in ranges. A browser may clear it, so it holds only what can be had again.
 */
export class Records {
  private opened?: Promise<IDBDatabase>;

  /** Those of the keys from the first to the last one, in their order. */
  getAll<T>(first: string, last: string): Promise<T[]> {
    return this.run(`read ${first}`, 'readonly', (store) => store.getAll(IDBKeyRange.bound(first, last)));
  }

  async setAll(records: Readonly<Record<string, unknown>>): Promise<void> {
    await this.run('store records', 'readwrite', (store) => {
      for (const [key, record] of Object.entries(records)) store.put(record, key);
    });
  }

  async removeAll(first: string, last: string): Promise<void> {
    await this.run(`remove ${first}`, 'readwrite', (store) => store.delete(IDBKeyRange.bound(first, last)));
  }

  /** Ends once everything is in the store. */
  private run<T>(
    name: string,
    mode: IDBTransactionMode,
    act: (store: IDBObjectStore) => IDBRequest<T> | void,
  ): Promise<T> {
    return platformCall(name, async () => {
      const transaction = (await this.open()).transaction(NAME, mode);
      const request = act(transaction.objectStore(NAME));
      return new Promise<T>((resolve, reject) => {
        transaction.oncomplete = () => resolve(request?.result as T);
        transaction.onabort = () => reject(transaction.error);
      });
    });
  }

  private open(): Promise<IDBDatabase> {
    this.opened ??= new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(NAME);
      request.onupgradeneeded = () => request.result.createObjectStore(NAME);
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
    this.opened.catch(() => (this.opened = undefined));
    return this.opened;
  }
}
