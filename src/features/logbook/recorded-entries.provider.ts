import { computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type Period, type Readings, NO_READINGS, readingsOf, withChanges } from '@core/model/logbook-readings';
import { RecordState } from '@core/model/logbook-records';
import { catchError, EMPTY, finalize, Subject, switchMap, tap } from 'rxjs';
import { type LogbookCategory, type LogbookEvent, storedEvent } from './logbook-model';
import { type LogbookSeries, seriesOfReadings } from './logbook-series';
import { LogbookProvider } from './logbook.provider';

interface Enquiry {
  /** Hears whether all of it could be read; never, when another one has taken its place. */
  readonly ended: (isRead: boolean) => void;
  readonly sources: readonly number[];
  readonly period: Period;
}

interface Correction {
  readonly event: LogbookEvent;
  /** The cloud has it, but hasn't told the entry since. */
  readonly isSaved: boolean;
}

/**
 * What sources of the logbook have recorded, for a chart or a list, with the user's corrections until they are saved. Made in a
 * field of the page or its provider.
 */
export class RecordedEntries {
  private readonly logbook = inject(LogbookProvider);
  private readonly reads = new Subject<Enquiry>();
  /** The last read, unless it has failed. */
  private wanted?: Enquiry;
  /** The last read that has come to its end, and its answer. */
  private answered?: Enquiry;
  private answer: ReadonlyMap<number, Readings> = new Map();
  /** What the cloud has confirmed isn't drawn a second time. */
  private readonly loaded = signal(this.answer, {
    equal: (one, other) => one.size === other.size && [...one].every(([source, own]) => other.get(source) === own),
  });
  /** One for each entry. */
  private readonly corrections = signal<readonly Correction[]>([]);

  /** What is still to be saved. */
  readonly changes = computed(() => this.corrections().flatMap(({ event, isSaved }) => (isSaved ? [] : [event])));
  readonly changed = computed(() => this.changes().length > 0);
  /** The cloud hasn't answered yet; what is known is shown meanwhile. */
  readonly loading = signal(false);

  /** Is told when entries can't be read. What was shown before stays. */
  constructor(failed: (error: unknown) => void) {
    // A new read takes the place of the running one, whose answer could come last.
    this.reads
      .pipe(
        switchMap((enquiry) => {
          const saved = this.corrections().filter(({ isSaved }) => isSaved);
          this.loading.set(true);
          return this.logbook.readings(enquiry.sources, enquiry.period).pipe(
            tap({
              complete: () => {
                [this.answered, this.answer] = [enquiry, this.loaded()];
                this.corrections.update((all) => all.filter((one) => !saved.includes(one)));
                enquiry.ended(true);
              },
            }),
            catchError((error: unknown) => {
              this.wanted = this.answered;
              this.loaded.set(this.answer);
              failed(error);
              enquiry.ended(false);
              return EMPTY;
            }),
            finalize(() => this.loading.set(false)),
          );
        }),
        takeUntilDestroyed(),
      )
      .subscribe((readings) => this.loaded.set(readings));
  }

  /** Tells whether all of it could be read; nothing, when another reading has taken its place. */
  read(sources: readonly number[], period: Period): Promise<boolean> {
    return new Promise((ended) => {
      this.wanted = { sources, period, ended };
      this.reads.next(this.wanted);
    });
  }

  /** Reads only if a source is new or the period longer than before. */
  need(sources: readonly number[], { from, to }: Period): void {
    const { sources: known = [], period: before = { from, to } } = this.wanted ?? {};
    const period = { from: Math.min(from, before.from), to: Math.max(to, before.to) };
    const isLonger = period.from < before.from || period.to > before.to;
    if (isLonger || sources.some((source) => !known.includes(source))) void this.read(sources, period);
  }

  /** Reads the same anew. */
  refresh(): void {
    if (this.wanted) this.reads.next(this.wanted);
  }

  /** A signal's value. */
  series(categories: readonly LogbookCategory[]): LogbookSeries[] {
    const corrections = this.corrections().map(({ event }) => event);
    return categories.map((category) => {
      const own = corrections.filter(({ SourceID }) => SourceID === category.SourceID);
      const readings = this.loaded().get(category.SourceID) ?? NO_READINGS;
      return seriesOfReadings(category, withChanges(readings, readingsOf(own)), this.logbook.utcOffset);
    });
  }

  correct(event: LogbookEvent, category: LogbookCategory): void {
    this.keep({ ...storedEvent(event, category, this.logbook.utcOffset), Status: RecordState.Modified });
  }

  remove(event: LogbookEvent): void {
    this.keep({ ...event, Status: RecordState.Removed });
  }

  /** Hands the corrections to the cloud. */
  async save(): Promise<void> {
    const corrections = this.changes();
    if (!corrections.length) return;
    const LastModified = Math.floor(Date.now() / 1000);
    await this.logbook.setMeasurementValues(corrections.map((event) => ({ ...event, LastModified })));
    this.saved(corrections);
  }

  /** The cloud has these corrections. */
  saved(corrections: readonly LogbookEvent[]): void {
    this.corrections.update((all) =>
      all.map((one) => (corrections.includes(one.event) ? { ...one, isSaved: true } : one)),
    );
  }

  private keep(event: LogbookEvent): void {
    const others = this.corrections().filter((one) => one.event.ID !== event.ID);
    this.corrections.set([...others, { event, isSaved: false }]);
  }
}
