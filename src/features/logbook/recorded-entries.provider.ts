import { computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type Period, type Readings, NO_READINGS, readingsOf, withChanges } from '@core/model/logbook-readings';
import { RecordState } from '@core/model/logbook-records';
import { catchError, EMPTY, finalize, Subject, switchMap } from 'rxjs';
import { type LogbookCategory, type LogbookEvent, storedEvent } from './logbook-model';
import { type LogbookSeries, seriesOfReadings } from './logbook-series';
import { LogbookProvider } from './logbook.provider';

/**
 * What the device's own sources have recorded, for a chart or a list, with the user's corrections until they are saved. Made in a
 * field of the page or its provider.
 */
export class RecordedEntries {
  private readonly logbook = inject(LogbookProvider);
  private readonly reads = new Subject<readonly [sources: readonly number[], period: Period]>();
  private wanted?: readonly [sources: readonly number[], period: Period];
  private readonly loaded = signal<ReadonlyMap<number, Readings>>(new Map());
  private readonly corrections = signal<readonly LogbookEvent[]>([]);

  /** The cloud hasn't answered yet; what is known is shown meanwhile. */
  readonly loading = signal(false);
  readonly changed = computed(() => this.corrections().length > 0);

  /** Is told when entries can't be read. What was shown before stays. */
  constructor(failed: () => void) {
    // A new read takes the place of the running one, whose answer could come last.
    this.reads
      .pipe(
        switchMap(([sources, period]) => {
          const before = this.loaded();
          this.loading.set(true);
          return this.logbook.readings(sources, period).pipe(
            catchError(() => {
              this.loaded.set(before);
              failed();
              return EMPTY;
            }),
            finalize(() => this.loading.set(false)),
          );
        }),
        takeUntilDestroyed(),
      )
      .subscribe((readings) => this.loaded.set(readings));
  }

  read(sources: readonly number[], period: Period): void {
    this.wanted = [sources, period];
    this.reads.next(this.wanted);
  }

  /** Reads the same anew. */
  refresh(): void {
    if (this.wanted) this.reads.next(this.wanted);
  }

  /** A signal's value. */
  series(categories: readonly LogbookCategory[]): LogbookSeries[] {
    return categories.map((category) => {
      const isOwn = ({ SourceID }: LogbookEvent) => SourceID === category.SourceID;
      const readings = this.loaded().get(category.SourceID) ?? NO_READINGS;
      const corrected = withChanges(readings, readingsOf(this.corrections().filter(isOwn)));
      return seriesOfReadings(category, corrected, this.logbook.utcOffset);
    });
  }

  correct(event: LogbookEvent, category: LogbookCategory): void {
    this.keep({ ...storedEvent(event, category, this.logbook.utcOffset), Status: RecordState.Modified });
  }

  remove(event: LogbookEvent): void {
    this.keep({ ...event, Status: RecordState.Removed });
  }

  /** What is still to be saved. */
  changes(): readonly LogbookEvent[] {
    return this.corrections();
  }

  /** The cloud has these corrections: from now on they are what was recorded. */
  saved(corrections: readonly LogbookEvent[]): void {
    this.loaded.update((loaded) => {
      const ofSource = (source: number) => readingsOf(corrections.filter(({ SourceID }) => SourceID === source));
      return new Map([...loaded].map(([source, readings]) => [source, withChanges(readings, ofSource(source))]));
    });
    this.corrections.update((all) => all.filter((one) => !corrections.includes(one)));
  }

  private keep(correction: LogbookEvent): void {
    this.corrections.update((all) => [...all.filter(({ ID }) => ID !== correction.ID), correction]);
  }
}
