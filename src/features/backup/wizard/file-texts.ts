import type { Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { from, startWith, switchMap } from 'rxjs';
import { textOf } from '../parameter-file';

/** No backup has as many bytes. A film that was chosen by mistake would stop the app. */
const MOST_BYTES = 5_000_000;

/** A file that can't be read holds nothing. */
const textIn = async (file: File): Promise<string> =>
  file.size > MOST_BYTES
    ? ''
    : file.arrayBuffer().then(
        (content) => textOf(new Uint8Array(content)),
        () => '',
      );

/** What is in the chosen files, once all are read. Of two choices in a row the last one counts. */
export const textsOf = (files: Signal<readonly File[]>): Signal<readonly string[]> =>
  toSignal(toObservable(files).pipe(switchMap((files) => from(Promise.all(files.map(textIn))).pipe(startWith([])))), {
    initialValue: [],
  });
