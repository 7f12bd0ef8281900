import { booleanAttribute, Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import type { Period } from '@core/model/logbook-readings';
import { isExample, type ListedEvent, typeOf } from '../logbook-model';
import { type LogbookSeries, type Statistics, statisticsOf } from '../logbook-series';
import { eventTexts } from '../event-texts';
import { LogbookChartModal } from '../pages';
import { colorOf, darkLook } from './chart-colors';
import { LogbookPlot } from './logbook-plot';

const HOUR = 3600;
export const DAY = 24 * HOUR;

const RANGES = [
  { key: 'HOURS_6', length: 6 * HOUR },
  { key: 'DAY', length: DAY },
  { key: 'WEEK', length: 7 * DAY },
  { key: 'MONTH', length: 30 * DAY },
  { key: 'MONTHS_3', length: 91 * DAY },
  { key: 'MONTHS_6', length: 182 * DAY },
  { key: 'YEAR', length: 365 * DAY },
];
const COMPACT = 3;
const UNKNOWN: Statistics = { min: NaN, max: NaN, average: NaN, sum: NaN };

/** Which part of the time is shown. Without an end it is the latest one. */
interface Shown {
  readonly length: number;
  readonly end?: number;
}

/**
 * Entries over time: what is chosen in a row of spans, moved by a finger, and told in a legend whose names lift their lines out.
 * Logbook, tile and the charts of single devices have it.
 */
@Component({
  selector: 'app-logbook-chart',
  imports: [IonButton, IonIcon, IonProgressBar, LogbookPlot, TranslatePipe],
  templateUrl: './logbook-chart.html',
  styleUrl: './logbook-chart.css',
})
export class LogbookChart {
  readonly series = input.required<readonly LogbookSeries[]>();
  /** What the user has chosen, by the tank's wall clock: another choice is shown whole. Without it everything there is. */
  readonly period = input<Period>();
  /** Seconds that are shown at first. */
  readonly first = input(DAY);
  readonly loading = input(false);
  /** Why nobody knows whether there are entries. */
  readonly failure = input('');
  /** For a small place: without figures and the longer spans. */
  readonly compact = input(false, { transform: booleanAttribute });
  readonly isFullScreen = input(false, { transform: booleanAttribute });
  /** A span of so many seconds was chosen. */
  readonly ranged = output<number>();
  readonly edit = output<ListedEvent>();

  private readonly modals = inject(Modals);
  private readonly translate = inject(TranslateService);
  private readonly texts = eventTexts();
  private readonly isDark = darkLook();
  protected readonly colors = computed(() => this.series().map(({ category }) => colorOf(category, this.isDark())));
  protected readonly highlighted = signal<number | undefined>(undefined);

  private readonly chosen = computed(() => this.period(), {
    equal: (one, other) => one?.from === other?.from && one?.to === other?.to,
  });
  private readonly shown = linkedSignal<Period | undefined, Shown>({
    source: this.chosen,
    computation: (period, before) =>
      before?.source && period ? { length: period.to - period.from + 1, end: period.to } : { length: this.first() },
  });
  private readonly latest = computed(() => {
    const last = Math.max(...this.series().map(({ times }) => times.at(-1) ?? -Infinity));
    const end = this.chosen()?.to ?? Infinity;
    return Number.isFinite(last) ? Math.min(last, end) : Number.isFinite(end) ? end : Date.now() / 1000;
  });
  /** A day has 24 doses, given each hour, and not the one with which the day before has ended. */
  private readonly counted = computed((): Period => {
    const { length, end = this.latest() } = this.shown();
    return { from: end - length + 1, to: end };
  });
  protected readonly span = computed((): Period => {
    const { from, to } = this.counted();
    // What is at the very edge would be cut off.
    return { from, to: to + (to - from) / 100 };
  });

  protected readonly ranges = computed(() => {
    const period = this.chosen();
    const longest = period ? period.to - period.from + DAY : Infinity;
    const offered = RANGES.filter(({ length }) => length <= longest);
    return this.compact() ? offered.slice(0, COMPACT) : offered;
  });
  protected readonly isChosen = (length: number) => this.shown().length === length;

  /** Another set of categories has other axes, for which the chart begins anew. */
  protected readonly kinds = computed(() => [
    this.series()
      .map(({ category }) => category.SourceID)
      .join(),
  ]);
  protected readonly withAxis = computed(() => {
    // Notes stand at a height that says nothing.
    const measured = this.series().findIndex(({ category }) => typeOf(category).ChartOptions.Value === undefined);
    const main = this.compact() ? [] : [Math.max(0, measured)];
    const highlighted = this.highlighted();
    return highlighted === undefined ? main : [...new Set([...main, highlighted])];
  });
  protected readonly isEmpty = computed(() => {
    const { from, to } = this.span();
    return !this.series().some(({ times }) => times.some((time) => time >= from && time <= to));
  });
  protected readonly label = computed(() => {
    const names = this.series().map(({ category }) => category.SourceName);
    return names.join(', ') || this.translate.instant('GRAPH.TITLE');
  });

  protected readonly legend = computed(() =>
    this.series().map((series, i) => {
      const { category } = series;
      return {
        name: category.SourceName,
        color: this.colors()[i],
        icon: typeOf(category).DefaultIcon,
        figures: this.compact() || isExample(category.SourceID) ? [] : this.figuresOf(series),
      };
    }),
  );

  protected choose(length: number): void {
    // The right edge stays, but there is nothing after the latest entry.
    this.shown.update(({ end }) => ({ length, end: end !== undefined && end < this.latest() ? end : undefined }));
    this.ranged.emit(length);
  }

  protected move(seconds: number): void {
    this.shown.update(({ length, end = this.latest() }) => {
      const earliest = Math.min(...this.series().map(({ times }) => times[0] ?? Infinity));
      const first = Math.min((this.chosen()?.from ?? earliest) + length - 1, this.latest());
      const last = Math.max(this.latest(), this.chosen()?.to ?? 0);
      return { length, end: Math.max(first, Math.min(end + seconds, last)) };
    });
  }

  protected highlight(index: number): void {
    this.highlighted.update((before) => (before === index ? undefined : index));
  }

  protected openFullScreen(): void {
    void this.modals.open(LogbookChartModal, { chart: this });
  }

  private figuresOf(series: LogbookSeries): { name: string; value: string }[] {
    const { StatisticsType } = typeOf(series.category).ChartOptions;
    if (StatisticsType === 'None') return [];
    // While readings arrive they keep their places: for another size the chart would be drawn a second time.
    const isAwaited = this.loading() && !series.times.length;
    const statistics = statisticsOf(series, this.counted()) ?? (isAwaited ? UNKNOWN : undefined);
    if (!statistics) return [];
    const { min, max, average, sum } = statistics;
    const figures =
      StatisticsType === 'Sum' ? { AVERAGE: average, SUM: sum } : { MAX: max, MIN: min, AVERAGE: average };
    return Object.entries(figures).map(([key, value]) => ({
      name: this.translate.instant(`GRAPH.${key}`),
      value: this.texts.valueText(value, series.category),
    }));
  }
}
