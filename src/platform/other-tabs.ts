import { Injectable } from '@angular/core';
import { filter, fromEvent, map, type Observable } from 'rxjs';
import { STORE_GROUP } from './key-value-store';

/** The app in other tabs of the same browser, which has one store for all of them. On a phone there are none. */
@Injectable({ providedIn: 'root' })
export class OtherTabs {
  /** Comes when another tab has changed what is stored under one of these keys. */
  changed(...keys: string[]): Observable<unknown> {
    return fromEvent<StorageEvent>(window, 'storage').pipe(
      map((event) => event.key),
      filter((changed) => keys.some((key) => changed === `${STORE_GROUP}.${key}`)),
    );
  }

  /**
   * Keeps something for this tab alone: until the returned function is called, or the tab ends in whatever way. Nothing where another
   * tab has it. Pages without TLS know nothing of each other.
   */
  claim(name: string): Promise<(() => void) | undefined> {
    const locks = (navigator as Partial<Navigator>).locks;
    if (!locks) return Promise.resolve(() => undefined);
    return new Promise((resolve, reject) => {
      const hold = (lock: Lock | null) =>
        lock ? new Promise<void>((release) => resolve(release)) : resolve(undefined);
      locks.request(`${STORE_GROUP}.${name}`, { ifAvailable: true }, hold).catch(reject);
    });
  }
}
