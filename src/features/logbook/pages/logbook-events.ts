/*
 * Lists the user's events by category, together with reminders worked out for the chosen period,
 * and lets people filter, add, edit and confirm them. Events, categories and the hidden sources
 * belong to the shared provider; the page holds the period and two switches in filter, from which
 * series follows. What the modals return goes to the provider, and an added or edited event then
 * passes through show, which widens the period if the event lies outside it. Reminders take a path
 * of their own through confirmReminder, which can lead on to addEvent.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { DeviceTime } from '@core/model/device-time';
import { EventListComponent } from '../list/event-list';
import type { ListedEvent, LogbookEvent } from '../logbook-model';
import { seriesOfEvents } from '../logbook-series';
import { LogbookTabsProvider } from '../logbook-tabs.provider';
import type { EventFilter } from '../modals/filter-logbook-events-modal';
import { openEventForm } from '../open-event-form';
import { AddEditLogbookEventModal, FilterLogbookEventsModal } from '../pages';
import { getRemindersForPeriod, isReminder } from '../reminders';

/** The diary: what was entered, and what people wanted to be reminded of. */
@Component({
  selector: 'app-logbook-events',
  imports: [EventListComponent, IonButton, IonContent, IonIcon, TranslatePipe, WritePermissionRequired],
  template: `
    <ion-content>
      <div class="page">
        <div class="buttons">
          <ion-button fill="outline" data-tour="event-filter" (click)="filterEvents()">
            <ion-icon slot="start" name="funnel-outline" aria-hidden="true" />
            {{ 'LOGBOOK.VIEW_EVENTS.FILTER' | translate }}
          </ion-button>
          <ion-button
            data-tour="event-add"
            writePermissionRequired
            [disabled]="!tabs.categories().length"
            (click)="addEvent()"
          >
            <ion-icon slot="start" name="add" aria-hidden="true" />
            {{ 'SHARED.BUTTONS.ADD' | translate }}
          </ion-button>
        </div>
        @if (tabs.known()) {
          <event-list
            data-tour="event-list"
            [series]="series()"
            [period]="filter().period"
            (edit)="editEvent($event)"
          />
        }
      </div>
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    .buttons {
      display: flex;
      flex-wrap: wrap;
      gap: var(--app-gap);
    }
    ion-button {
      flex: 1;
    }
  `,
})
export class LogbookEventsPage {
  protected readonly tabs = inject(LogbookTabsProvider);
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);

  /**
   * The choice of categories isn't kept here: filterEvents turns the modal's categoryFilter into
   * the provider's hidden list.
   */
  protected readonly filter = signal<Omit<EventFilter, 'categoryFilter'>>({
    period: this.tabs.shownPeriod(),
    showEvents: true,
    showReminders: true,
  });
  /**
   * Since the hidden categories are kept and not the shown ones, a category that is added later
   * appears without being chosen first.
   */
  private readonly shown = computed(() =>
    this.tabs.categories().filter(({ SourceID }) => !this.tabs.hidden().includes(SourceID)),
  );
  /**
   * Reminders are reckoned from the shown categories and the period, not taken from the provider's
   * events. One that repeats every 7 days and is next due on day 3 gives one entry in a period up
   * to day 7, and two, on days 3 and 10, in one up to day 14.
   */
  protected readonly series = computed(() => {
    const { period, showEvents, showReminders } = this.filter();
    const events = [
      ...(showEvents ? this.tabs.events() : []),
      ...(showReminders ? getRemindersForPeriod(this.shown(), period) : []),
    ];
    return this.shown().map((category) => seriesOfEvents(category, events));
  });

  constructor() {
    // An end that was today moves on with the days.
    let last = this.tabs.shownPeriod().to;
    effect(() => {
      const { to } = this.tabs.shownPeriod();
      // Read untracked, so the effect runs for a new shownPeriod and not for its own update or a
      // choice in the modal. If the shown end moves from 100 to 200, a filter that ends at 100
      // follows to 200, while one that ends at 50 stays there.
      const isAtEnd = untracked(this.filter).period.to === last;
      // Taken over even when the filter stays behind, as the next comparison needs the end that
      // was shown just before.
      last = to;
      if (isAtEnd) this.filter.update((filter) => ({ ...filter, period: { ...filter.period, to } }));
    });
  }

  protected async filterEvents(): Promise<void> {
    const categories = this.tabs.categories();
    const filter = await this.modals.open(FilterLogbookEventsModal, {
      categories,
      filter: { ...this.filter(), categoryFilter: this.shown().map(({ SourceID }) => SourceID) },
    });
    // The range is changed first: a dismissed modal or a period that couldn't be read leaves both
    // the hidden categories and the filter as they were.
    if (!filter || !(await this.tabs.changeRange(filter.period))) return;
    const { categoryFilter, ...rest } = filter;
    // The modal tells what to show, the provider keeps what to hide: of the categories 1, 2 and 3
    // with 1 and 3 chosen, 2 becomes hidden.
    this.tabs.hidden.set(categories.map(({ SourceID }) => SourceID).filter((id) => !categoryFilter.includes(id)));
    this.filter.set(rest);
  }

  /**
   * The button gives no sourceID; a confirmed reminder hands over that of its category.
   */
  protected async addEvent(sourceID?: number): Promise<void> {
    const categories = this.tabs.categories();
    const event = await this.modals.open(AddEditLogbookEventModal, { categories, sourceID });
    if (!event || event === 'deleted') return;
    this.tabs.addEvent(event);
    await this.show(event);
  }

  protected async editEvent(listed: ListedEvent): Promise<void> {
    const { event } = listed;
    // A reminder is worked out and has no entry of its own among the provider's events, so it must
    // leave here before the form and the calls that change or remove an event.
    if (isReminder(event)) return this.confirmReminder(event, listed.category.SourceName);
    const edited = await openEventForm(this.modals, listed, this.tabs.categories());
    if (edited === 'deleted') this.tabs.removeEvent(event);
    else if (edited) {
      this.tabs.changeEvent(edited);
      await this.show(edited);
    }
  }

  /** Who doesn't find in the list what was just entered would enter it again. */
  private async show({ time_ISO8601 }: LogbookEvent): Promise<void> {
    const time = DeviceTime.wallClock(time_ISO8601);
    const [day, { period }] = [DeviceTime.days({ from: time, to: time }, 0), this.filter()];
    if (time >= period.from && time <= period.to) return;
    // The period can only grow. With 100 to 200 shown and an event at 250 whose day runs from 240
    // to 260, it becomes 100 to 260; both ends of the old period stay inside.
    const wider = { from: Math.min(day.from, period.from), to: Math.max(day.to, period.to) };
    // Widened without waiting for the range to change, since the provider has already been given
    // the new event.
    this.filter.update((filter) => ({ ...filter, period: wider }));
    await this.tabs.changeRange(wider);
  }

  private async confirmReminder(reminder: LogbookEvent, name: string): Promise<void> {
    const key = 'LOGBOOK.PROMPT_REMINDER';
    const text = (part: string, values?: object): string => this.translate.instant(`${key}.${part}`, values);
    const prompt = this.alerts.open({
      text: `${key}.MESSAGE`,
      values: { category: name },
      inputs: [{ type: 'checkbox', name: 'createEvent', label: text('CHECKBOX'), value: 'true' }],
      buttons: [
        { text: this.translate.instant('SHARED.BUTTONS.CANCEL'), role: 'cancel' },
        { text: this.translate.instant('SHARED.BUTTONS.OK'), role: 'ok' },
      ],
    });
    const { role, ticked } = await prompt.answer;
    if (role !== 'ok') return;
    // Confirmed with or without the tick, and before the form opens, so dismissing the form
    // doesn't take the confirmation back.
    this.tabs.confirmReminder(reminder);
    if (ticked) await this.addEvent(reminder.SourceID);
  }
}
