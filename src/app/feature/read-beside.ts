import type { Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type Observable, retry, throwError, timer } from 'rxjs';
import { isFailure } from './device-tasks';

/** Milliseconds until a device that was silent is asked again. */
const AGAIN = 5000;

/**
 * What a page reads beside its record, as the timers to choose from. Nobody waits for it: until it is there the page has `before` in
 * its place, also when the device falls silent. A `toSignal` alone would then break the page for good.
 */
export const readBeside = <T>(read: Observable<T>, before: NoInfer<T>): Signal<T> =>
  toSignal(read.pipe(retry({ delay: (error) => (isFailure(error) ? timer(AGAIN) : throwError(() => error)) })), {
    initialValue: before,
  });
