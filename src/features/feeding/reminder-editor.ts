import { computed, Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordsEditor } from '@app/feature/device-record-editor';
import { RecordEditor } from '@app/forms';
import { changedFields } from '@app/forms/changed-fields';
import { NotSavedError } from '@core/link/errors';
import { map, type Observable, of, switchMap, throwError } from 'rxjs';
import { REMINDERS, type ReminderPara } from './reminder-codes';
import { readToday, remindersOf } from './reminder.provider';

/** What people change in a reminder. */
export type ReminderEdit = Partial<Pick<ReminderPara, 'text' | 'repeat' | 'days' | 'nextDate'>>;

/** One of the controller's places for reminders. */
export class ReminderRow extends RecordEditor<ReminderPara> {
  private readonly form = this.formFor(schema<ReminderPara>(() => undefined));

  readonly isFree = computed(() => this.copy().nextDate === null);
  readonly isNew = computed(() => !this.isFree() && this.stored.nextDate === null);
  /** The device speaks of the date that it has, not of one that is being edited. */
  readonly isDue = computed(() => this.copy().isDue && this.copy().nextDate === this.stored.nextDate);

  edit(changes: ReminderEdit): void {
    this.copy.update((reminder) => ({ ...reminder, ...changes }));
    this.form().markAsDirty();
  }

  /** A new reminder takes over nothing of what its place has held before. */
  override changes(): Partial<ReminderPara> {
    const { text, repeat, days, nextDate } = this.copy();
    return this.isNew() ? { text, repeat, days, nextDate } : super.changes();
  }
}

/** The reminders of a controller: added, edited and deleted on the page, until they are saved. */
@Injectable()
export class ReminderEditor extends DeviceRecordsEditor<ReminderPara, ReminderRow> {
  readonly reminders = computed(() => this.rows().filter((row) => !row.isFree()));
  /** Where the next new one goes: first where one was deleted, since that place is written anyhow. */
  readonly free = computed(() => {
    const free = this.rows().filter((row) => row.isFree());
    return free.find((row) => row.changed()) ?? free[0];
  });

  constructor() {
    super(remindersOf);
  }

  /** It is done: the device reminds of it again after its days, or no more. Unsaved edits stay as they are. */
  confirmReminder(row: ReminderRow): Observable<unknown> {
    const { repeat, days } = row.copy();
    const next: Observable<number | null> = repeat
      ? readToday(this.device).pipe(map((today) => today + Math.max(1, days ?? 1)))
      : of(null);
    return next.pipe(
      switchMap((nextDate) =>
        this.resources.write(row.stored, { nextDate }).pipe(map(() => row.merge({ nextDate, isDue: false }))),
      ),
    );
  }

  /** Another phone may have put a reminder of its own there meanwhile: a new one then gets another place. */
  protected override write(record: ReminderPara, changes: Partial<ReminderPara>): Observable<unknown> {
    const added = this.rows().filter((row) => row.isNew());
    const place = added.findIndex(({ stored }) => stored.resourceIndex === record.resourceIndex);
    if (place < 0) return super.write(record, changes);
    const free = this.rows().filter((row) => row.isFree() && !row.changed());
    // Several new ones never look for the same.
    const others = free.filter((_, i) => i % added.length === place).map(({ stored }) => stored);
    return this.findPlace(changes, [record, ...others]).pipe(switchMap((free) => super.write(free, changes)));
  }

  private findPlace(reminder: Partial<ReminderPara>, [place, ...others]: ReminderPara[]): Observable<ReminderPara> {
    if (!place) return throwError(() => new NotSavedError());
    return this.resources.read(place, 'all', 'now').pipe(
      switchMap((now) => {
        // It may stand there already, since a save that was broken off.
        const isFree = now.nextDate === null || !Object.keys(changedFields(now, { ...now, ...reminder })).length;
        return isFree ? of(place) : this.findPlace(reminder, others);
      }),
    );
  }

  protected override newRow = () => new ReminderRow(REMINDERS.empty);
}
