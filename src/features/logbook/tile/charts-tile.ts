/*
 * Draws the chosen logbook sources on the dashboard and keeps them fresh while the cloud is in use
 * and the tile is shown. One effect asks for the sources each minute until the device has named
 * them all; another reads the recordings of the visible ones every 15 minutes. The sources found
 * are reported through list, and the choice comes in through items, from which visible and then
 * the reading follow. A failed reading, or a failed listing before any source is known, sets
 * failure, which the chart is given and which brings the next reading forward.
 */
import { Component, computed, effect, inject, input, signal } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AccountManagementProvider } from '@app/cloud/account/account-management.provider';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import type { Resource } from '@app/feature/bound-rows';
import { SHOWN } from '@app/navigation/shown';
import { SettingsProvider } from '@app/services/settings';
import { exhaustMap, filter, timer } from 'rxjs';
import { DAY, LogbookChart } from '../chart/logbook-chart';
import { type LogbookCategory, typeOf } from '../logbook-model';
import { LogbookProvider } from '../logbook.provider';
import { RecordedEntries } from '../recorded-entries.provider';

const MINUTE = 60_000;
/** Minutes from one reading to the next. What has failed is repeated after the first of them. */
const PERIOD = 15;

/**
 * Whole seconds, the unit in which the start, the end and the length of a period are reckoned
 * here.
 */
const now = () => Math.floor(Date.now() / 1000);

/** The sources of the logbook that people have chosen for the board, over time. */
@Component({
  selector: 'app-charts-tile',
  imports: [LogbookChart, TranslatePipe],
  providers: [LogbookProvider],
  template: `
    @if (isActive()) {
      <app-logbook-chart
        compact
        [series]="series()"
        [first]="first"
        [loading]="isLoading()"
        [failure]="failure()"
        (ranged)="widen($event)"
      />
    } @else {
      <p>{{ 'APP.MYQUARV_INACTIVE_MESSAGE' | translate }}</p>
    }
  `,
  styles: `
    :host {
      flex: 1;
      min-height: 0;
      padding: 0 var(--app-gap) var(--app-gap);
    }
    app-logbook-chart {
      height: 100%;
    }
    p {
      margin: 0;
      padding: 4px var(--app-gap);
      color: var(--app-soft);
      font-size: var(--app-text-m);
    }
  `,
})
export class ChartsTile {
  readonly items = input.required<TileInputs<Resource>['items']>();
  readonly list = input.required<TileInputs<Resource>['list']>();

  private readonly logbook = inject(LogbookProvider);
  private readonly account = inject(AccountManagementProvider);
  private readonly settings = inject(SettingsProvider);
  private readonly translate = inject(TranslateService);
  private readonly shown = inject(SHOWN);
  protected readonly failure = signal('');
  protected readonly recorded = new RecordedEntries((error) => this.failure.set(this.account.getErrorText(error)));
  protected readonly first = this.settings.allSettings().ChartDefaultRange * DAY;

  protected readonly isActive = this.settings.usesCloud;
  private readonly from = signal(now() - this.first);
  /**
   * Undefined until a listing has succeeded, which tells sources not yet read from an empty list
   * and keeps isLoading true unless there is a failure.
   */
  private readonly sources = signal<readonly LogbookCategory[] | undefined>(undefined);
  /** The device has told the names of all its sources. */
  private readonly isListed = signal(false);
  /**
   * Compared source by source, so new items that leave the same sources visible count as no
   * change. Otherwise each new array would make the second effect drop its timer and read again.
   */
  private readonly visible = computed(
    () => this.sources()?.filter(({ SourceID }) => this.items()[SourceID]?.visible) ?? [],
    { equal: (one, other) => one.length === other.length && one.every((source, i) => source === other[i]) },
  );
  protected readonly series = computed(() => this.recorded.series(this.visible()));
  protected readonly isLoading = computed(() => this.recorded.loading() || (!this.sources() && !this.failure()));

  constructor() {
    const mayRead = computed(() => this.isActive() && this.shown());
    effect((ended) => {
      // Reading isListed here is what ends the listing: once the device's list is whole, the
      // effect runs again, the old timer is unsubscribed and no new one starts.
      if (!mayRead() || this.isListed()) return;
      // exhaustMap lets a minute pass unused while the last listing is still running, so slow
      // answers don't pile up.
      const listing = timer(0, MINUTE).pipe(exhaustMap(() => this.listSources()));
      const asking = listing.subscribe();
      ended(() => asking.unsubscribe());
    });
    effect((ended) => {
      if (!mayRead()) return;
      // Read in the effect itself and not in the subscription, so that a change in the visible
      // sources or the start begins a new timer, which reads at once.
      const [sources, from] = [this.visible().map(({ SourceID }) => SourceID), this.from()];
      // Lets minutes 0, 15, 30 and so on through, and any minute while failure is set. The
      // callback runs outside the effect's tracking, so a failure doesn't restart the count.
      const passes = timer(0, MINUTE).pipe(filter((minute) => minute % PERIOD === 0 || !!this.failure()));
      const reading = passes.subscribe(() => this.read(sources, from));
      ended(() => reading.unsubscribe());
    });
  }

  /**
   * The start only moves back. With now at 1000 and a start of 800, a length of 500 moves it to
   * 500, while a length of 100 would give 900 and leaves it at 800.
   */
  protected widen(length: number): void {
    this.from.update((from) => Math.min(from, now() - length));
  }

  private read(sources: readonly number[], from: number): void {
    if (!sources.length) return;
    this.failure.set('');
    // The end is taken at each reading, so the period grows with the time while its start stays.
    void this.recorded.read(sources, { from, to: now() });
  }

  private async listSources(): Promise<void> {
    if (!this.sources()) this.failure.set('');
    try {
      // Both lists are needed: if either fails, nothing is reported and the sources known so far
      // stay. Only a failure before the first success is shown; later ones are just logged.
      const [own, device] = await Promise.all([this.logbook.getCategories(), this.logbook.getSensorCategories()]);
      const all = [...device.categories, ...own];
      const known = Object.values(this.items());
      // The flag is true only for the first source and only while there are no items: of three
      // sources on a new board, the first gets true and the others false.
      const listed = all.map((source, i) => this.itemOf(source, !known.length && !i));
      // What a slow device has yet to name stays chosen.
      const missing = device.isWhole
        ? []
        : known.filter(({ index }) => !all.some(({ SourceID }) => SourceID === index));
      this.list()([...listed, ...missing]);
      this.sources.set(all);
      this.isListed.set(device.isWhole);
    } catch (error) {
      console.warn('sources of the charts tile not read', error);
      if (!this.sources()) this.failure.set(this.account.getErrorText(error));
    }
  }

  /** A new board shows one source. */
  private itemOf(category: LogbookCategory, visible: boolean) {
    const type: string = this.translate.instant(`LOGBOOK.CATEGORY_TYPES_PLURAL.${typeOf(category).key}`);
    return { index: category.SourceID, name: category.SourceName, category: type, visible };
  }
}

export const chartsTile: Tile = { view: ChartsTile };
