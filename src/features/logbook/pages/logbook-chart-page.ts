/*
 * Draws the user's entries and the device's recordings in one chart, and lets people choose the
 * period and the categories to compare or open an entry to edit it. Events, recordings and the
 * compared sources belong to LogbookTabsProvider; the page itself keeps only the period that is
 * drawn. A new choice goes through change, which holds on to it only when both reads succeed. An
 * edit goes through editEvent to the provider, and the computed series follow from there.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Modals } from '@app/navigation/modals';
import type { ChartChoice } from '../chart/chart-choice';
import { ChartFilterComponent } from '../chart/chart-filter';
import { LogbookChart } from '../chart/logbook-chart';
import { isOfDevice, type ListedEvent, type LogbookCategory } from '../logbook-model';
import { seriesOfEvents } from '../logbook-series';
import { LogbookTabsProvider } from '../logbook-tabs.provider';
import { openEventForm } from '../open-event-form';

/** The user's entries beside what the device has recorded. */
@Component({
  selector: 'app-logbook-chart-page',
  imports: [ChartFilterComponent, IonContent, LogbookChart],
  template: `
    <ion-content [scrollY]="false">
      <div class="page">
        <chart-filter
          compareText="LOGBOOK.MODAL_FILTER_EVENT.FILTER_CATEGORY"
          [compareItems]="compareItems()"
          [choice]="choice()"
          (choiceChange)="change($event)"
        />
        <app-logbook-chart
          data-tour="chart-view"
          [series]="series()"
          [period]="period()"
          [loading]="tabs.isListing() || tabs.recorded.loading()"
          (edit)="editEvent($event)"
        />
      </div>
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    .page {
      display: flex;
      flex-direction: column;
      height: 100%;
    }
    app-logbook-chart {
      flex: 1;
    }
  `,
})
export class LogbookChartPage {
  protected readonly tabs = inject(LogbookTabsProvider);
  private readonly modals = inject(Modals);

  /**
   * Moves only after a successful read, so it can lag behind the period that is being read.
   */
  protected readonly period = signal(this.tabs.shownPeriod());
  protected readonly choice = computed(() => ({ period: this.period(), compares: this.tabs.compares(), sources: [] }));
  protected readonly compareItems = computed(() => [...this.tabs.categories(), ...this.tabs.sensorCategories()]);
  private readonly isCompared = ({ SourceID }: LogbookCategory) => this.tabs.compares().includes(SourceID);
  protected readonly series = computed(() => [
    ...this.tabs
      .categories()
      .filter(this.isCompared)
      .map((category) => seriesOfEvents(category, this.tabs.events())),
    ...this.tabs.recorded.series(this.tabs.sensorCategories().filter(this.isCompared)),
  ]);

  /** One that can't be read gives way to the last one that could. */
  protected async change({ period, compares }: ChartChoice): Promise<void> {
    const recorded = this.tabs.sensorCategories().map(({ SourceID }) => SourceID);
    const offset = this.tabs.utcOffset;
    const before = this.tabs.compares();
    // The chosen period is in wall-clock time, so the offset is taken off for the recordings: with
    // an offset of 3600, a start of 7200 is read from 3600. The promise is awaited only below, so
    // both reads run side by side.
    const isRecordedRead = this.tabs.recorded.read(
      recorded.filter((source) => compares.includes(source)),
      { from: period.from - offset, to: period.to - offset },
    );
    // Set before the answers arrive, so the chart takes up the new sources at once; a failed read
    // brings the old ones back.
    this.tabs.compares.set(compares);
    if ((await this.tabs.changeRange(period)) && (await isRecordedRead)) this.period.set(period);
    else this.tabs.compares.set(before);
  }

  /**
   * An entry of the device becomes a correction in recorded, while one of the user's own is
   * changed among the provider's events. A form that gives nothing back changes neither.
   */
  protected async editEvent(listed: ListedEvent): Promise<void> {
    const { event, category } = listed;
    const edited = await openEventForm(this.modals, listed, this.tabs.categories());
    if (!edited) return;
    const { recorded } = this.tabs;
    if (isOfDevice(category)) {
      if (edited === 'deleted') recorded.remove(event);
      else recorded.correct(edited, category);
    } else if (edited === 'deleted') this.tabs.removeEvent(event);
    else this.tabs.changeEvent(edited);
  }
}
