/*
 * Holds the events, the categories and the chart of the logbook under one header and one save
 * footer, and provides the state they share. Both providers are listed on this component, so its
 * views work on the same instances, which live as long as the page. The constructor starts the
 * read, and its outcome decides whether people stay here, which tab opens and whether the tour
 * starts. Changed categories disable the other two tabs until they are no longer pending.
 */
import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { SaveFooter } from '@app/forms';
import { Navigation, Visit } from '@app/navigation/navigation';
import { GuidedTour } from '@app/widgets/guided-tour';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { DashboardPage } from '@features/dashboard/pages';
import { LogbookTabsProvider } from '../logbook-tabs.provider';
import { LogbookTour, type LogbookTab } from '../logbook-tour';
import { LogbookProvider } from '../logbook.provider';
import { LogbookChartPage } from './logbook-chart-page';
import { LogbookEventsPage } from './logbook-events';
import { LogbookSettingsPage } from './logbook-settings';

/** The diary of the tank, its categories, and its chart. They are saved together. */
@Component({
  selector: 'app-logbook-tabs',
  imports: [
    IonButton,
    IonButtons,
    IonIcon,
    LogbookChartPage,
    LogbookEventsPage,
    LogbookSettingsPage,
    PageHeader,
    SaveFooter,
    Tab,
    TabBar,
    TabViews,
    TranslatePipe,
  ],
  providers: [LogbookProvider, LogbookTabsProvider],
  template: `
    <ion-header [heading]="'LOGBOOK.TITLE' | translate">
      <ion-buttons slot="end">
        <ion-button [attr.aria-label]="'LOGBOOK.HELP' | translate" (click)="tour.explain(tab())">
          <ion-icon slot="icon-only" name="help-circle-outline" aria-hidden="true" />
        </ion-button>
      </ion-buttons>
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views [chosen]="tab()" (chosenChange)="choose($event)">
      <ng-template
        tab="LOGBOOK.VIEW_EVENTS.TITLE"
        name="events"
        icon="calendar-outline"
        [state]="{ changed: tabs.isChangedInEvents(), disabled: tabs.isChangedInCategories() }"
      >
        <app-logbook-events />
      </ng-template>
      <ng-template
        tab="LOGBOOK.VIEW_SETTINGS.TITLE"
        name="categories"
        icon="settings-outline"
        [state]="{ changed: tabs.isChangedInCategories() }"
      >
        <app-logbook-settings />
      </ng-template>
      <ng-template
        tab="GRAPH.TITLE"
        name="chart"
        icon="trending-up"
        [state]="{
          changed: tabs.recorded.changed(),
          disabled: tabs.isChangedInCategories() || !tabs.categories().length,
        }"
      >
        <app-logbook-chart-page />
      </ng-template>
    </app-tab-views>
    <app-save-footer [savable]="tabs.savable()" (save)="tabs.writePage()" />
  `,
})
export class LogbookTabsPage {
  protected readonly tabs = inject(LogbookTabsProvider);
  private readonly navigation = inject(Navigation);
  /**
   * This page's own visit, compared with the top of the navigation to tell whether the page is
   * still in front.
   */
  private readonly visit = inject(Visit);
  private readonly guide = inject(GuidedTour);

  protected readonly tab = signal<LogbookTab>('events');
  /**
   * Has to stand below tabs, which is handed over at once. The callback lets the tour switch tabs
   * through the same signal as the tab views.
   */
  protected readonly tour = new LogbookTour(this.tabs, (tab) => this.tab.set(tab));

  constructor() {
    // A constructor can't wait, so the page is drawn with the events tab while the read is still
    // running.
    void this.readPage();
  }

  /**
   * The cast relies on the names in the template, events, categories and chart, being those of
   * LogbookTab; a new tab needs its name in both places.
   */
  protected choose(tab: string): void {
    this.tab.set(tab as LogbookTab);
  }

  private async readPage(): Promise<void> {
    // People may have gone elsewhere by then.
    const isShown = () => this.navigation.top === this.visit;
    // isShown is a function because it must be asked after the wait. A failed read leads to the
    // dashboard only from here, and doesn't pull people away from another page.
    if (!(await this.tabs.readPage())) return isShown() ? this.navigation.root(DashboardPage) : undefined;
    // Without a category the button that adds events is disabled, so the tab where one can be made
    // comes first.
    if (!this.tabs.categories().length) this.tab.set('categories');
    if (isShown() && this.guide.isFirstVisit('Logbook')) await this.tour.startTour();
  }
}
