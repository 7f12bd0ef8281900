import { computed, type Signal, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, from, of, startWith, switchMap } from 'rxjs';
import { CheckFileContainsSensorData, CheckFileContainsSettings, isDefinition, textOf } from '../parameter-file';

/** The definition that people have at hand, where the maker's server has none. */
export class ChosenDefinition {
  readonly files = signal<readonly File[]>([]);
  private readonly texts = textsOf(this.files);
  /** Nothing for another file than the expected one. */
  readonly text = computed(() => {
    const isExpected = this.files().every(({ name }) => name.toLowerCase() === this.name?.toLowerCase());
    const [text = '', ...others] = this.texts();
    return isExpected && !others.length && isDefinition(text) ? text : undefined;
  });

  /** Once it is read. */
  readonly isWrong = computed(() => this.texts().length > 0 && this.text() === undefined);

  constructor(private readonly name?: string) {}
}

/** The files that people want back. */
export class ChosenBackup {
  readonly files = signal<readonly File[]>([]);
  private readonly texts = textsOf(this.files);
  readonly settings = computed(() => only(this.texts().filter(CheckFileContainsSettings)));
  readonly sensorData = computed(() => only(this.texts().filter(CheckFileContainsSensorData)));
  /** The settings first; none unless every file is recognised. */
  readonly accepted = computed(() => {
    const known = [this.settings(), this.sensorData()].filter((text) => text !== undefined);
    return known.length === this.files().length ? known : [];
  });
}

const only = ([one, ...others]: string[]): string | undefined => (others.length ? undefined : one);

/** What is in the files, once all are read. Of two choices in a row the last one counts. */
const textsOf = (files: Signal<readonly File[]>): Signal<readonly string[]> =>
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
