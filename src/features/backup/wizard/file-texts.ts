import type { Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, from, of, startWith, switchMap } from 'rxjs';
import { textOf } from '../parameter-file';

/** What is in the chosen files, once all are read. Of two choices in a row the last one counts. */
export const textsOf = (files: Signal<readonly File[]>): Signal<readonly string[]> =>
  toSignal(
    toObservable(files).pipe(
      switchMap((files) =>
        from(Promise.all(files.map(async (file) => textOf(new Uint8Array(await file.arrayBuffer()))))).pipe(
          catchError(() => of([])),
          startWith([]),
        ),
      ),
    ),
    { initialValue: [] },
  );
