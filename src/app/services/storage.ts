import { Injectable, inject } from '@angular/core';
import { catchError, defer, firstValueFrom, of, retry, timeout } from 'rxjs';
import { CONSTANTS } from '@core/model/constants';
import { KeyValueStore } from '@platform/key-value-store';

const RETRY_DELAY = 300;

/** The app's only lasting store. A passing failure is repeated once; a lasting one is printed and gives no value. */
@Injectable({ providedIn: 'root' })
export class QuarvStorage {
  private readonly store = inject(KeyValueStore);
  /** The last change of each key: a late second try must not put an older value back. */
  private readonly changes = new Map<string, symbol>();
  private readonly underWay = new Set<Promise<boolean>>();
  private lastUpdate = Promise.resolve(true);

  /** No value is also the answer to a read that failed; where that difference matters, use `load`. */
  get<T>(key: string): Promise<T | undefined> {
    return this.withRetry('get', () => this.store.get<T>(key));
  }

  /** False when the value could not be stored. */
  set(key: string, value: unknown): Promise<boolean> {
    return this.change(key, 'set', () => this.store.set(key, value));
  }

  remove(key: string): Promise<boolean> {
    return this.change(key, 'remove', () => this.store.remove(key));
  }

  /**
   * Reads what must not be taken for missing, since it would be overwritten with a fresh start: repeats a failed read,
   * and fails with a `TimeoutError` when the store doesn't answer in time.
   */
  load<T>(key: string): Promise<T | undefined> {
    const read = defer(() => this.store.get<T>(key));
    return firstValueFrom(read.pipe(retry({ delay: RETRY_DELAY }), timeout({ first: CONSTANTS.TIMEOUT_DELAY })));
  }

  /**
   * Changes what is stored by then: `change` gets it, and hands the new value to `store`; none removes the key. One update
   * follows the other. False when it has failed twice.
   */
  update<T>(
    key: string,
    change: (stored: T | undefined, store: (value?: T) => Promise<void>) => Promise<void>,
  ): Promise<boolean> {
    const store = (value?: T) => (value === undefined ? this.store.remove(key) : this.store.set(key, value));
    const run = () =>
      this.withRetry('update', async () => {
        await change(await this.store.get<T>(key), store);
        return true;
      });
    this.lastUpdate = this.lastUpdate.then(run).then((isDone) => isDone ?? false);
    return this.follow(this.lastUpdate);
  }

  /** Ends when everything handed over so far is stored, or has failed. */
  async written(): Promise<void> {
    await Promise.all(this.underWay);
  }

  private change(key: string, name: string, operation: () => Promise<void>): Promise<boolean> {
    const change = Symbol();
    this.changes.set(key, change);
    const done = this.withRetry(name, async () => {
      if (this.changes.get(key) === change) await operation();
      return true;
    }).then((stored) => stored ?? false);
    return this.follow(done);
  }

  private follow(done: Promise<boolean>): Promise<boolean> {
    this.underWay.add(done);
    return done.finally(() => this.underWay.delete(done));
  }

  private withRetry<T>(name: string, operation: () => Promise<T>): Promise<T | undefined> {
    const failed = (error: unknown) => {
      console.warn(`QuarvStorage.${name} failed`, error);
      return of(undefined);
    };
    return firstValueFrom(defer(operation).pipe(retry({ count: 1, delay: RETRY_DELAY }), catchError(failed)));
  }
}
