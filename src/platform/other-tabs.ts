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
}
