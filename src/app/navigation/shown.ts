import { inject, InjectionToken, type Signal, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { type MonoTypeOperatorFunction, NEVER, switchMap } from 'rxjs';

/** Whether what a page or tab holds is to be seen, or covered by another one. */
export const SHOWN = new InjectionToken<Signal<boolean>>('shown', { providedIn: 'root', factory: () => signal(true) });

/** For live values: they rest while their page or tab is covered, and begin anew when it is back. Made in a field. */
export function whileShown<T>(): MonoTypeOperatorFunction<T> {
  const shown = toObservable(inject(SHOWN));
  return (source) => shown.pipe(switchMap((isShown) => (isShown ? source : NEVER)));
}
