/*
 * Leads the user through the logbook, either over all three tabs or over one. The table of texts
 * and elements is turned into tour steps, whose translation keys come from the tab and which
 * choose that tab before they are shown. Both ways in end in the same run: example data goes into
 * the tabs' provider, the guide plays the steps, and the examples are taken out once it has
 * finished.
 */
import { inject } from '@angular/core';
import { Modals } from '@app/navigation/modals';
import { GuidedTour, type TourStep } from '@app/widgets/guided-tour';
import type { LogbookTabsProvider } from './logbook-tabs.provider';
import { AddEditLogbookSourceModal } from './pages';

export type LogbookTab = 'events' | 'categories' | 'chart';

/** Each step of a tab by the text that it has, and the element that it explains. */
const STEPS: Readonly<Record<LogbookTab, readonly (readonly [text: string, at: string])[]>> = {
  categories: [
    ['INTRO', 'tab-categories'],
    ['ADD', 'category-add'],
    ['TYPE', 'category-type'],
    ['MEASUREMENT_VALUE_PROPS', 'category-values'],
    ['REMINDER_PROPS', 'category-reminder'],
    ['CATEGORY_ITEM', 'category-row'],
  ],
  events: [
    ['INTRO', 'tab-events'],
    ['FILTER', 'event-filter'],
    ['ADD', 'event-add'],
    ['EVENT_ITEM', 'event-row'],
    ['REMINDER_ITEM', 'reminder-row'],
  ],
  chart: [
    ['INTRO', 'tab-chart'],
    ['COMPARE', 'chart-filter'],
    ['COMPARE', 'chart-compare'],
    ['CHART', 'chart-view'],
    ['RANGE_SELECTOR', 'chart-ranges'],
    ['EXPORT_BUTTON', 'chart-full'],
  ],
};
const VIEWS = { categories: 'VIEW_SETTINGS', events: 'VIEW_EVENTS', chart: 'VIEW_CHART' };
const TITLES = { categories: 'LOGBOOK.VIEW_SETTINGS.TITLE', events: 'LOGBOOK.VIEW_EVENTS.TITLE', chart: 'GRAPH.TITLE' };
/** They stand in the form of a category. */
const IN_MODAL = ['category-type', 'category-values', 'category-reminder'];

/** Explains the logbook with examples, which go with the tour. Made in a field of the page. */
export class LogbookTour {
  private readonly guide = inject(GuidedTour);
  private readonly modals = inject(Modals);
  private readonly openExample = () => this.modals.open(AddEditLogbookSourceModal, { intro: true });

  constructor(
    private readonly tabs: LogbookTabsProvider,
    private readonly choose: (tab: LogbookTab) => void,
  ) {}

  /** The whole logbook. */
  startTour(): Promise<void> {
    // The steps before have left the chart chosen, and this one belongs to no tab, so it goes back
    // to the categories itself.
    const before = () => this.choose('categories');
    return this.run([
      { text: 'LOGBOOK.TOUR_GENERAL.INTRO' },
      ...this.stepsOf('categories'),
      ...this.stepsOf('events'),
      ...this.stepsOf('chart'),
      { text: 'LOGBOOK.TOUR_GENERAL.SAVE', at: 'save', before },
    ]);
  }

  /** One tab. */
  explain(tab: LogbookTab): Promise<void> {
    return this.run(this.stepsOf(tab));
  }

  private stepsOf(tab: LogbookTab): TourStep[] {
    const before = () => this.choose(tab);
    // For 'chart' the pair CHART and chart-view gives the title GRAPH.TITLE and the text
    // LOGBOOK.VIEW_CHART.TOUR.CHART. Spreading false adds nothing, so a step outside the form has
    // no modal key at all.
    return STEPS[tab].map(([text, at]) => ({
      title: TITLES[tab],
      text: `LOGBOOK.${VIEWS[tab]}.TOUR.${text}`,
      at,
      before,
      ...(IN_MODAL.includes(at) && { modal: this.openExample }),
    }));
  }

  private async run(steps: readonly TourStep[]): Promise<void> {
    this.tabs.addExampleData();
    await this.guide.start({ title: 'LOGBOOK.TITLE', steps });
    this.tabs.removeExampleData();
    // Looked at only after the examples are gone, since they would count as categories too.
    if (!this.tabs.categories().length) this.choose('categories');
  }
}
