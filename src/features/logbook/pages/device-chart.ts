import { Component, computed, effect, inject, input, type OnInit, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AccountManagementProvider } from '@app/cloud/account/account-management.provider';
import { CloudError } from '@app/cloud/cloud-client';
import type { ChartedEditor } from '@app/feature/device-chart';
import type { ResourceKindName } from '@app/feature/resource-lists';
import { SaveFooter } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { SettingsProvider } from '@app/services/settings';
import { NotSavedError } from '@core/link/errors';
import { DeviceTime } from '@core/model/device-time';
import type { Period } from '@core/model/logbook-readings';
import { catchError, concat, defer, EMPTY, filter, finalize, type Observable, switchMap, tap, throwError } from 'rxjs';
import type { ChartChoice } from '../chart/chart-choice';
import { ChartFilterComponent } from '../chart/chart-filter';
import { DAY, LogbookChart } from '../chart/logbook-chart';
import { EventListComponent } from '../list/event-list';
import type { ListedEvent, LogbookCategory } from '../logbook-model';
import { type DeviceSources, LogbookProvider } from '../logbook.provider';
import { openEventForm } from '../open-event-form';
import { RecordedEntries } from '../recorded-entries.provider';

/** The login or its rights don't suffice: no alert says so, but the place of the chart. */
const NOT_ALLOWED = 902;
const REFUSALS = [901, NOT_ALLOWED];
/** Of several things so many are drawn at first. */
const FIRST = 2;

const sourceOf = ({ SourceID }: LogbookCategory) => SourceID;

/**
 * What one thing of the device has recorded, beside whatever people compare it with, as a chart or a list: a tab next to its
 * settings, with which corrections are saved.
 */
@Component({
  selector: 'app-device-chart-page',
  imports: [
    ChartFilterComponent,
    EventListComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonProgressBar,
    IonSegment,
    IonSegmentButton,
    LogbookChart,
    SaveFooter,
    TranslatePipe,
  ],
  providers: [LogbookProvider],
  templateUrl: './device-chart.html',
  styleUrl: './device-chart.css',
})
export class DeviceChartPage implements OnInit {
  readonly editor = input.required<ChartedEditor>();
  readonly kind = input.required<ResourceKindName>();
  /** Without it the page is about all of this kind. */
  readonly index = input<number>();

  private readonly logbook = inject(LogbookProvider);
  private readonly account = inject(AccountManagementProvider);
  private readonly settings = inject(SettingsProvider);
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);

  protected readonly view = signal<'chart' | 'list'>('chart');
  protected readonly choice = signal<ChartChoice>({ period: this.lastDays(), compares: [], sources: [] });
  private before?: ChartChoice;
  protected readonly recorded = new RecordedEntries((error) => this.tellFailure(error));
  private readonly isListing = signal(false);
  protected readonly loading = computed(() => this.isListing() || this.recorded.loading());
  /** Why there is nothing to show. */
  protected readonly failure = signal('');
  /** The cloud gives only what devices of the account have recorded. */
  protected readonly isForeign = signal(false);
  private readonly tries = signal(1);

  /** What the page is about. */
  private readonly own = signal<readonly LogbookCategory[]>([]);
  protected readonly compareItems = signal<readonly LogbookCategory[]>([]);
  private readonly hasSeveral = computed(() => this.index() === undefined);
  protected readonly choosable = computed(() => (this.hasSeveral() ? this.own() : []));
  private readonly drawn = computed(() => {
    const { sources, compares } = this.choice();
    // Without the only one there is nothing to compare with.
    if (!this.hasSeveral() && !this.own().length) return [];
    const own = this.own().filter(({ SourceID }) => sources.includes(SourceID));
    return [...own, ...this.compareItems().filter(({ SourceID }) => compares.includes(SourceID))];
  });
  protected readonly series = computed(() => this.recorded.series(this.drawn()));
  protected readonly isEmpty = computed(() => !this.series().some(({ times }) => times.length));

  constructor() {
    // A save may have changed names and units: they are asked for once the device has been read again.
    const settings = computed(() => ({ known: this.editor().known(), rows: this.editor().rows(), try: this.tries() }));
    toObservable(settings)
      .pipe(
        filter(({ known }) => known),
        switchMap(() => this.list()),
        takeUntilDestroyed(),
      )
      .subscribe();
    effect(() => {
      this.tries();
      const sources = this.drawn().map(sourceOf);
      const { from, to } = this.choice().period;
      const { utcOffset } = this.logbook;
      untracked(() => this.recorded.need(sources, { from: from - utcOffset, to: to - utcOffset }));
    });
  }

  ngOnInit(): void {
    const save = () => defer(() => this.recorded.save());
    // What becomes of a save is told in one alert, whoever has refused it.
    const refused = catchError(() => throwError(() => new NotSavedError()));
    this.editor().saveAlong({ changed: this.recorded.changed, save: () => save().pipe(refused), isElsewhere: true });
  }

  protected show(view: unknown): void {
    this.view.set(view === 'list' ? 'list' : 'chart');
  }

  /** One that can't be read gives way to the last one that could. */
  protected change(choice: ChartChoice): void {
    if (this.failure()) this.before = undefined;
    else if (!this.recorded.loading()) this.before = this.choice();
    this.failure.set('');
    this.choice.set(choice);
  }

  protected retry(): void {
    this.failure.set('');
    this.tries.update((tries) => tries + 1);
  }

  protected async editEvent(listed: ListedEvent): Promise<void> {
    const edited = await openEventForm(this.modals, listed, this.drawn());
    if (edited === 'deleted') this.recorded.remove(listed.event);
    else if (edited) this.recorded.correct(edited, listed.category);
  }

  /** The device may need a minute for the names of all that it has. What can't be read now is kept as it was. */
  private list(): Observable<unknown> {
    this.isListing.set(true);
    const own = defer(() => this.logbook.getSensorCategories(this.kind(), this.index()));
    const all = defer(() => Promise.all([this.logbook.getSensorCategories(), this.logbook.getCategories()]));
    return concat(
      own.pipe(tap((own) => this.take(own))),
      all.pipe(tap(([{ categories }, users]) => this.compareWith([...categories, ...users]))),
    ).pipe(
      catchError((error: unknown) => {
        if (!this.own().length) this.tellFailure(error);
        return EMPTY;
      }),
      finalize(() => this.isListing.set(false)),
    );
  }

  private take({ categories: own, isWhole }: DeviceSources): void {
    const isFirst = !this.own().length;
    if (isWhole) this.own.set(own);
    else if (isFirst) this.failure.set(this.translate.instant('APP.ALERT_LOADING_TIMEOUT.READ.MESSAGE'));
    if (isFirst) this.choice.update((choice) => ({ ...choice, sources: own.slice(0, FIRST).map(sourceOf) }));
  }

  private compareWith(all: readonly LogbookCategory[]): void {
    const own = this.own().map(sourceOf);
    this.compareItems.set(all.filter(({ SourceID }) => !own.includes(SourceID)));
  }

  private tellFailure(error: unknown): void {
    const isRefused = error instanceof CloudError && REFUSALS.includes(error.status);
    const text = this.account.getErrorText(error);
    this.isForeign.set(isRefused && error.status === NOT_ALLOWED);
    if (this.before || !isRefused)
      this.alerts.open({ header: this.translate.instant('LOGBOOK.ALERT_READ_FAILED.TITLE'), message: text });
    if (this.before) this.choice.set(this.before);
    else this.failure.set(text);
  }

  /** Whole days by the tank's wall clock, until today. */
  private lastDays(): Period {
    const { utcOffset } = this.logbook;
    const now = Math.floor(Date.now() / 1000) + utcOffset;
    return DeviceTime.days({ from: now - this.settings.allSettings().ChartDefaultRange * DAY, to: now }, 0);
  }
}
