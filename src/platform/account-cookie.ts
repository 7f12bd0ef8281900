import { Injectable } from '@angular/core';

const NAME = 'myQuarvAccountName';
const DAY = 24 * 60 * 60;

/** Remembers in the browser for how long somebody stays signed in to the cloud's web page. */
@Injectable({ providedIn: 'root' })
export class AccountCookie {
  get(): string | undefined {
    const stored = document.cookie.split('; ').find((cookie) => cookie.startsWith(`${NAME}=`));
    return stored && decodeURIComponent(stored.slice(NAME.length + 1));
  }

  set(accountName: string, days: number): void {
    const value = `${NAME}=${encodeURIComponent(accountName)}; max-age=${days * DAY}; path=/; samesite=strict`;
    // A page under development may come without encryption.
    document.cookie = location.protocol === 'https:' ? `${value}; secure` : value;
  }
}
