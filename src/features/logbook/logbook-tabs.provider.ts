import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc';
import { changedFields } from '@app/forms/changed-fields';
import { askBeforeLeaving } from '@app/navigation/navigation';
import { WriteAccess } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { LoggingProvider } from '@app/services/logging';
import { OverlaysProvider } from '@app/services/overlays';
import { StayAwake } from '@app/services/stay-awake';
import { CONSTANTS } from '@core/model/constants';
import { DeviceTime } from '@core/model/device-time';
import type { Period } from '@core/model/logbook-readings';
import { readingAt } from '@core/model/logbook-readings';
import { RecordState } from '@core/model/logbook-records';
import { defer, firstValueFrom, from, lastValueFrom, timeout, TimeoutError } from 'rxjs';
import { exampleLogbook } from './example-data';
import { eventOf, isExample, type LogbookCategory, type LogbookEvent, storedEvent } from './logbook-model';
import { LogbookProvider } from './logbook.provider';
import { RecordedEntries } from './recorded-entries.provider';
import { nextReminder } from './reminders';
import { changesOf, EMPTY_LOGBOOK, type Logbook, withCategoryId, withRecords } from './working-copy';

dayjs.extend(utc);

/** Milliseconds after which a slow phone shows the entries. */
const LIST_DRAWN = 500;

const idOf = ({ ID }: LogbookEvent) => ID;
const sourceOf = ({ SourceID }: LogbookCategory) => SourceID;

/** People wait no longer for it. */
const inTime = <T>(answer: Promise<T>): Promise<T> =>
  firstValueFrom(from(answer).pipe(timeout(CONSTANTS.TIMEOUT_DELAY)));

/** The logbook that the three tabs show and edit. The cloud gets the changes of all of them with a save. */
@Injectable()
export class LogbookTabsProvider {
  private readonly logbook = inject(LogbookProvider);
  private readonly overlays = inject(OverlaysProvider);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);
  private readonly logging = inject(LoggingProvider);
  private readonly access = inject(WriteAccess);
  private readonly stayAwake = inject(StayAwake);
  private readonly page = inject(DestroyRef);

  /** As the cloud has it, and with the edits since. */
  private readonly stored = signal<Logbook>(EMPTY_LOGBOOK);
  private readonly copy = signal<Logbook>(EMPTY_LOGBOOK);
  readonly categories = computed(() => this.copy().Categories);
  readonly events = computed(() => this.copy().Events);
  readonly known = signal(false);

  /** The device's own sources, once the device has told their names, and what they have recorded. */
  readonly sensorCategories = signal<readonly LogbookCategory[]>([]);
  readonly isListing = signal(true);
  readonly recorded = new RecordedEntries(() => void this.alerts.tell('LOGBOOK.ALERT_READ_FAILED.MESSAGE'));

  /** Of which the user's entries are read, in seconds since 1970. */
  private readonly period = signal(this.lastMonth());
  readonly shownPeriod = computed(() => this.wallClock(this.period()));
  /** Categories whose entries the list leaves out, and those that the chart draws. */
  readonly hidden = signal<readonly number[]>([]);
  readonly compares = signal<readonly number[]>([]);

  private readonly changes = computed(() => changesOf(this.stored(), this.copy()));
  /** A category was edited as such, and not only reminded of in the list. */
  private readonly hasEditedCategories = signal(false);
  private readonly categoriesChanged = computed(() => {
    const { changed, removed } = this.changes().categories;
    return changed.length + removed.length > 0;
  });
  /** In the tab of the entries. There reminders are ticked too, which their categories keep. */
  readonly isChangedInEvents = computed(() => {
    const { changed, removed } = this.changes().events;
    return changed.length + removed.length > 0 || (this.categoriesChanged() && !this.hasEditedCategories());
  });
  readonly isChangedInCategories = computed(() => this.categoriesChanged() && this.hasEditedCategories());
  readonly savable = computed(
    () =>
      this.access.granted() && (this.isChangedInEvents() || this.isChangedInCategories() || this.recorded.changed()),
  );

  /** New records have ids below 0 until the cloud gives them theirs. */
  private lastNewId = 0;
  /** New entries that were sent, and whose ids aren't known: perhaps the cloud has them although its answer was lost. */
  private sent: readonly LogbookEvent[] = [];
  private mayHaveLostCategories = false;
  private isSaving = false;

  constructor() {
    askBeforeLeaving(() => this.savable() && !this.isSaving);
  }

  get utcOffset(): number {
    return this.logbook.utcOffset;
  }

  /** Reads the last month, and then what the device records. False, and people know, when the month can't be read. */
  async readPage(): Promise<boolean> {
    const isRead = await this.reading(async () => {
      const take = await this.read();
      return () => {
        take();
        this.compares.set(this.categories().slice(0, 1).map(sourceOf));
      };
    });
    // The chart needs that: people first see the list.
    if (isRead) setTimeout(() => void this.loadSensorData(), LIST_DRAWN);
    return isRead;
  }

  /** Reads more of the user's entries if the wanted time, by the tank's clock, begins before those known or ends after them. */
  async changeRange(wanted: Period): Promise<boolean> {
    const [known, offset] = [this.period(), this.utcOffset];
    const from = Math.min(known.from, wanted.from - offset);
    const to = Math.max(known.to, wanted.to - offset);
    if (from === known.from && to === known.to) return true;
    return this.reading(async () => {
      const { Categories, Events } = this.stored();
      const isKnown = new Set(Events.map(idOf));
      const added = (await this.readEvents(Categories, { from, to })).filter(({ ID }) => !isKnown.has(ID));
      const isShown = new Set(this.categories().map(sourceOf));
      return () => {
        this.stored.update((stored) => ({ ...stored, Events: [...stored.Events, ...added] }));
        this.copy.update((copy) => ({
          ...copy,
          Events: [...copy.Events, ...added.filter(({ SourceID }) => isShown.has(SourceID))],
        }));
        this.period.set({ from, to });
      };
    });
  }

  /** Saves what was changed in all tabs: categories first, since entries need the ids of new ones. */
  async writePage(): Promise<void> {
    if (!this.savable() || this.isSaving) return;
    this.logging.log('appEvents', 'logbook save');
    this.isSaving = true;
    const close = this.overlays.saveChangesMessage.present();
    try {
      await lastValueFrom(this.stayAwake.during(defer(() => this.sendChanges())));
      this.overlays.changesSavedToast();
      // Everything is saved, whatever becomes of this.
      await inTime(this.read()).then(
        (take) => take(),
        () => undefined,
      );
      this.recorded.refresh();
    } catch {
      void this.alerts.tell('LOGBOOK.ALERT_WRITE_FAILED.MESSAGE');
    } finally {
      close();
      this.isSaving = false;
    }
  }

  private async sendChanges(): Promise<void> {
    await this.identify();
    await this.saveCategories();
    await this.saveEvents();
  }

  addCategory(category: LogbookCategory): void {
    this.editCategories((all) => [...all, { ...category, SourceID: --this.lastNewId }]);
  }

  changeCategory(category: LogbookCategory): void {
    this.editCategories((all) => withRecords(all, [category], sourceOf));
  }

  removeCategory({ SourceID }: LogbookCategory): void {
    this.editCategories((all) => all.filter((one) => one.SourceID !== SourceID));
    this.editEvents((all) => all.filter((one) => one.SourceID !== SourceID));
  }

  addEvent(event: LogbookEvent): void {
    this.editEvents((all) => [...all, { ...event, ID: --this.lastNewId }]);
  }

  changeEvent(event: LogbookEvent): void {
    this.editEvents((all) => withRecords(all, [event], idOf));
  }

  removeEvent({ ID }: LogbookEvent): void {
    this.editEvents((all) => all.filter((one) => one.ID !== ID));
  }

  /** What was reminded of is done: the next time follows from the plan of the category. */
  confirmReminder({ SourceID, time_ISO8601 }: LogbookEvent): void {
    // Edits of categories may have been taken back.
    if (!this.categoriesChanged()) this.hasEditedCategories.set(false);
    this.copy.update((copy) => ({
      ...copy,
      Categories: copy.Categories.map((category) =>
        category.SourceID === SourceID
          ? { ...category, NextReminder_ISO8601: nextReminder(category, time_ISO8601) }
          : category,
      ),
    }));
  }

  /** Shows examples beside the user's own records, for the tour. */
  addExampleData(): void {
    if (this.categories().some(({ SourceID }) => isExample(SourceID))) return;
    const { Categories, Events } = exampleLogbook(this.translate.instant('LOGBOOK.EXAMPLE_DATA'), this.utcOffset);
    this.copy.update((copy) => ({
      Categories: [...copy.Categories, ...Categories],
      Events: [...copy.Events, ...Events],
    }));
    if (!this.compares().length) this.compares.set([Categories[0]!.SourceID]);
  }

  removeExampleData(): void {
    this.copy.update(({ Categories, Events }) => ({
      Categories: Categories.filter(({ SourceID }) => !isExample(SourceID)),
      Events: Events.filter(({ ID, SourceID }) => !isExample(ID) && !isExample(SourceID)),
    }));
    this.compares.update((compares) => compares.filter((id) => !isExample(id)));
  }

  private async loadSensorData(): Promise<void> {
    try {
      const { categories } = await this.logbook.getSensorCategories();
      this.sensorCategories.set(categories);
    } catch (error) {
      console.warn('sources of the device not read', error);
    } finally {
      this.isListing.set(false);
    }
  }

  /** Nothing is lost when it fails: what is shown stays. It may have become tomorrow since. */
  private async read(): Promise<() => void> {
    const { from, to } = this.period();
    const period = { from, to: Math.max(to, this.lastMonth().to) };
    const Categories = await this.logbook.getCategories();
    const Events = await this.readEvents(Categories, period);
    return () => {
      this.period.set(period);
      this.stored.set({ Categories, Events });
      this.copy.set({ Categories, Events });
      this.hasEditedCategories.set(false);
      this.sent = [];
      this.known.set(true);
    };
  }

  private async readEvents(categories: readonly LogbookCategory[], period: Period): Promise<LogbookEvent[]> {
    if (!categories.length) return [];
    const readings = await lastValueFrom(this.logbook.readings(categories.map(sourceOf), period));
    return categories.flatMap((category) => {
      const own = readings.get(category.SourceID)!;
      return Array.from(own.ID, (_, i) => eventOf(readingAt(own, i, category.SourceID), category, this.utcOffset));
    });
  }

  private async saveCategories(): Promise<void> {
    const before = this.changes();
    if (![...before.categories.changed, ...before.categories.removed, ...before.events.changed].length) return;
    const now = await this.logbook.getCategories();
    if (this.mayHaveLostCategories) this.findLostCategories(before.categories.changed, now);
    this.followDeletions(now);
    const { changed, removed } = this.changes().categories;
    const missing = changed.map((category) => this.withChangesOfOthers(category, now));
    const requests = [
      missing.length && this.logbook.setCategories(missing).then((saved) => this.categoriesSaved(missing, saved)),
      removed.length && this.logbook.removeCategories(removed).then(() => this.categoriesRemoved(removed)),
    ];
    this.mayHaveLostCategories = missing.some(({ SourceID }) => SourceID < 0);
    const failure = (await Promise.allSettled(requests)).find(({ status }) => status === 'rejected');
    if (failure) throw (failure as PromiseRejectedResult).reason;
    this.mayHaveLostCategories = false;
  }

  /** The answer to an earlier save was lost: what the cloud has got then isn't created anew. */
  private findLostCategories(changed: readonly LogbookCategory[], now: readonly LogbookCategory[]): void {
    const known = new Set(this.stored().Categories.map(sourceOf));
    const strange = now.filter(({ SourceID }) => !known.has(SourceID));
    for (const category of changed.filter(({ SourceID }) => SourceID < 0)) {
      const found = strange.findIndex(
        ({ SourceName, SensorType }) => SourceName === category.SourceName && SensorType === category.SensorType,
      );
      if (found >= 0) this.categoryKept(category, strange.splice(found, 1)[0]!);
    }
  }

  /** Another phone may have changed a category meanwhile: only what was changed here is laid over it. */
  private withChangesOfOthers(category: LogbookCategory, now: readonly LogbookCategory[]): LogbookCategory {
    const isSame = ({ SourceID }: LogbookCategory) => SourceID === category.SourceID;
    const [known, theirs] = [this.stored().Categories.find(isSame), now.find(isSame)];
    if (!known || !theirs) return category;
    const extendedPara = { ...theirs.extendedPara, ...changedFields(known.extendedPara, category.extendedPara) };
    return { ...theirs, ...changedFields(known, category), extendedPara };
  }

  /** What was entered here for a category that another phone has deleted meanwhile keeps it, as a new one. */
  private followDeletions(now: readonly LogbookCategory[]): void {
    const isLeft = new Set(now.map(sourceOf));
    const gone = this.stored().Categories.filter(({ SourceID }) => !isLeft.has(SourceID));
    const { categories, events } = this.changes();
    for (const { SourceID: before } of gone) {
      const SourceID = --this.lastNewId;
      const entered = events.changed
        .filter((event) => event.SourceID === before)
        .map((event) => ({ ...event, SourceID, ID: --this.lastNewId }));
      // A reminder that was ticked is no reason to keep it.
      const isEdited = this.hasEditedCategories() && categories.changed.some((one) => one.SourceID === before);
      const isKept = isEdited || entered.length > 0;
      this.copy.update(({ Categories, Events }) => ({
        Categories: Categories.flatMap((one) =>
          one.SourceID !== before ? [one] : isKept ? [{ ...one, SourceID }] : [],
        ),
        Events: [...Events.filter((event) => event.SourceID !== before), ...entered],
      }));
    }
    this.categoriesRemoved(gone);
  }

  private categoriesSaved(sent: readonly LogbookCategory[], saved: readonly LogbookCategory[]): void {
    sent.forEach((category, i) => this.categoryKept(category, saved[i]!));
    this.copy.update((copy) => ({ ...copy, Categories: withRecords(copy.Categories, saved, sourceOf) }));
  }

  /** The cloud has a category, perhaps under another id than the one for new ones. */
  private categoryKept({ SourceID: before }: LogbookCategory, kept: LogbookCategory): void {
    const { SourceID } = kept;
    const renumber = (ids: readonly number[]) => ids.map((id) => (id === before ? SourceID : id));
    this.stored.update((stored) => ({ ...stored, Categories: withRecords(stored.Categories, [kept], sourceOf) }));
    this.copy.update((copy) => withCategoryId(copy, before, SourceID));
    this.hidden.update(renumber);
    this.compares.update(renumber);
  }

  private categoriesRemoved(removed: readonly LogbookCategory[]): void {
    const isLeft = ({ SourceID }: { readonly SourceID: number }) =>
      !removed.some((category) => category.SourceID === SourceID);
    this.stored.update(({ Categories, Events }) => ({
      Categories: Categories.filter(isLeft),
      Events: Events.filter(isLeft),
    }));
  }

  private async saveEvents(): Promise<void> {
    const { changed, removed } = this.changes().events;
    const corrections = this.recorded.changes();
    const LastModified = Math.floor(Date.now() / 1000);
    const saved = changed.map((event) => {
      const category = this.categories().find(({ SourceID }) => SourceID === event.SourceID)!;
      return { ...storedEvent(event, category, this.utcOffset), LastModified };
    });
    const others = [...removed.map((event) => ({ ...event, Status: RecordState.Removed })), ...corrections];
    const all = [...saved, ...others.map((event) => ({ ...event, LastModified }))];
    if (!all.length) return;
    this.sent = saved.filter(({ ID }) => ID < 0);
    await this.logbook.setMeasurementValues(all);
    this.copy.update((copy) => ({ ...copy, Events: withRecords(copy.Events, saved, idOf) }));
    this.stored.update((stored) => ({
      ...stored,
      Events: this.events().filter(({ SourceID }) => !isExample(SourceID)),
    }));
    this.recorded.saved(corrections);
  }

  /** Finds out which of the new entries the cloud has, and under which ids: those are not sent a second time. */
  private async identify(): Promise<void> {
    if (!this.sent.length) return;
    const ids = await this.logbook.idsOf(this.sent);
    const found = this.sent.filter(({ ID }) => ids.has(ID));
    const renumber = (events: readonly LogbookEvent[]) =>
      events.map((event) => (ids.has(event.ID) ? { ...event, ID: ids.get(event.ID)! } : event));
    this.stored.update((stored) => ({ ...stored, Events: renumber(withRecords(stored.Events, found, idOf)) }));
    this.editEvents(renumber);
    this.sent = [];
  }

  private editCategories(edit: (all: readonly LogbookCategory[]) => readonly LogbookCategory[]): void {
    this.hasEditedCategories.set(true);
    this.copy.update((copy) => ({ ...copy, Categories: edit(copy.Categories) }));
  }

  private editEvents(edit: (all: readonly LogbookEvent[]) => readonly LogbookEvent[]): void {
    this.copy.update((copy) => ({ ...copy, Events: edit(copy.Events) }));
  }

  /** Covers the page meanwhile, but not for ever. What comes too late, or once the page has been left, is no longer taken. */
  private async reading(read: () => Promise<() => void>): Promise<boolean> {
    const { loadingMessage } = this.overlays;
    const close = loadingMessage.present();
    const stay = this.page.onDestroy(close);
    try {
      const take = await inTime(read());
      if (this.page.destroyed) return false;
      take();
      return true;
    } catch (error) {
      if (this.page.destroyed) return false;
      if (error instanceof TimeoutError)
        return new Promise((resolve) => {
          const [retry, giveUp] = [() => resolve(this.reading(read)), () => resolve(false)];
          void loadingMessage.showAlert({ retry, giveUp });
        });
      void this.alerts.tell('LOGBOOK.ALERT_READ_FAILED.MESSAGE');
      return false;
    } finally {
      stay();
      close();
    }
  }

  private wallClock({ from, to }: Period): Period {
    return { from: from + this.utcOffset, to: to + this.utcOffset };
  }

  /** Whole days, from the same day of the last month to the end of today. */
  private lastMonth(): Period {
    const now = Math.floor(Date.now() / 1000);
    const before = dayjs.utc(1000 * (now + this.utcOffset)).subtract(1, 'month');
    return DeviceTime.days({ from: before.unix() - this.utcOffset, to: now }, this.utcOffset);
  }
}
