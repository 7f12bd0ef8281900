import { inject } from '@angular/core';
import { GuidedTour, type TourStep } from '@app/widgets/guided-tour';
import type { IonWardenTabsProvider } from './ion-warden-tabs.provider';

type IonWardenTab = 'settings' | 'control';
const TEXTS = 'WARDEN.ION_WARDEN.TOUR';

/** Each step of a tab by its text, its title and the element that it explains. */
const STEPS: Readonly<Record<IonWardenTab, readonly (readonly [text: string, title: string, at: string])[]>> = {
  settings: [
    ['INTRO', 'TITLE', 'tab-settings'],
    ['ENABLE_IONW', 'GENERAL_SETTINGS_TITLE', 'enabled'],
    ['ENABLE_RECORD_MEASUREMENTS', 'GENERAL_SETTINGS_TITLE', 'recording'],
    ['PUMP_SETTINGS', 'GENERAL_SETTINGS_TITLE', 'pumps'],
    ['TIME_SCHEDULE', 'GENERAL_SETTINGS_TITLE', 'schedule'],
    ['WATER_SAMPLE_SETTINGS', 'WATER_SAMPLE_SETTINGS_TITLE', 'water-sample'],
    ['HIGH_PRECISION_MODE', 'MEASUREMENT_MODE_TITLE', 'precision'],
    ['PREPARE_MEASUREMENT_CELL', 'PREPARE_MEASUREMENT_TITLE', 'maintenance'],
    ['START_MEASUREMENT', 'MEASUREMENT_TITLE', 'measure'],
    ['MEASUREMENT_VALUES', 'MEASUREMENT_TITLE', 'values'],
  ],
  control: [
    ['INTRO', 'TITLE', 'tab-control'],
    ['NOMINAL_VALUE', 'NOMINAL_VALUE_TITLE', 'nominal'],
    ['ALARM', 'ALARM_TITLE', 'monitoring'],
    ['ALARM_LIMITS', 'ALARM_TITLE', 'limits'],
    ['DEACTIVATE_CONTROL', 'ALARM_TITLE', 'control-off'],
    ['OFFSET', 'OFFSET_TITLE', 'offset'],
    ['DOUBLECHECK', 'DOUBLECHECK_TITLE', 'double-check'],
  ],
};

/** Leads through the settings of the analyser. Made in a field of the page. */
export class IonWardenTour {
  private readonly guide = inject(GuidedTour);
  private readonly showTab: Record<IonWardenTab, () => void>;

  constructor(
    private readonly tabs: IonWardenTabsProvider,
    choose: (tab: IonWardenTab) => void,
  ) {
    this.showTab = { settings: () => choose('settings'), control: () => choose('control') };
  }

  /** The whole analyser. While it is off, its control tab can't be opened. */
  startTour(): void {
    const shown: IonWardenTab[] = this.tabs.copy().enabled ? ['settings', 'control'] : ['settings'];
    this.run([
      { text: `${TEXTS}.GENERAL.INTRO` },
      ...shown.flatMap((tab) => this.stepsOf(tab)),
      { text: `${TEXTS}.GENERAL.FINISHED` },
    ]);
  }

  /** One tab. */
  explain(tab: IonWardenTab): void {
    this.run(this.stepsOf(tab));
  }

  /** At the first visit. */
  begin(): void {
    if (this.guide.isFirstVisit('IONW')) this.startTour();
  }

  private stepsOf(tab: IonWardenTab): TourStep[] {
    const group = `${TEXTS}.${tab.toUpperCase()}`;
    return STEPS[tab].map(([text, title, at]) => ({
      title: `${group}.${title}`,
      text: `${group}.${text}`,
      at,
      before: this.showTab[tab],
    }));
  }

  private run(steps: readonly TourStep[]): void {
    void this.guide.start({ title: `${TEXTS}.GENERAL.TITLE`, steps });
  }
}
