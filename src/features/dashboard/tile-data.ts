import { computed, signal } from '@angular/core';
import type { Resource } from '@app/feature/tile-kind';
import { changedFields } from '@app/forms/changed-fields';
import type { Observable, Subscription } from 'rxjs';

/** What the board has read from one source. */
export class TileData {
  /** What is shown, by the index of the resource. */
  readonly records = signal<ReadonlyMap<number, object>>(new Map());
  /** Also what has fallen silent, as it was last known. */
  readonly latest = new Map<number, object>();
  /** What there is to show. Until the device has told it, something without a name. */
  private readonly wanted = signal<readonly Resource[]>([{ index: -1 }]);
  private readonly missing = computed(() => this.wanted().filter(({ index }) => !this.records().has(index)));
  /** The device has had time to answer. */
  readonly isDue = signal(false);
  /** Names of what has not answered in time; empty ones for what has none. */
  readonly unanswered = computed(() => (this.isDue() ? this.missing().map(({ name = '' }) => name) : []));
  /** How many are still on their way when the first ones have come. */
  readonly awaited = computed(() => (this.records().size && !this.isDue() ? this.missing().length : 0));
  /** There is something to show, or it is known that there is nothing. */
  readonly loaded = computed(() => this.isDue() || !this.missing().length || this.records().size > 0);

  private readonly lives = new Map<number, Subscription>();

  /** Sets what there is to show, and forgets all else. */
  want(resources: readonly Resource[]): void {
    if (!this.unanswered().length) this.isDue.set(false);
    this.wanted.set(resources);
    for (const index of this.records().keys()) if (!resources.some((one) => one.index === index)) this.drop(index);
  }

  /** Found to be something that the user doesn't want to see. */
  leaveOut(index: number): void {
    this.wanted.update((resources) => resources.filter((one) => one.index !== index));
  }

  place(index: number, record: object): void {
    this.latest.set(index, record);
    this.records.update((records) => new Map(records).set(index, record));
  }

  /** Keeps a record up to date, in place of what did so before. */
  follow(index: number, changes: Observable<object>): void {
    this.lives.get(index)?.unsubscribe();
    this.lives.set(
      index,
      changes.subscribe((change) => this.change(index, change)),
    );
  }

  drop(index: number): void {
    this.lives.get(index)?.unsubscribe();
    this.latest.delete(index);
    this.hide(index);
  }

  /** Shows the record no longer, until something is heard of it again. */
  hide(index: number): void {
    this.records.update((records) => new Map([...records].filter(([other]) => other !== index)));
  }

  /** The records stay, but no longer change. */
  endLive(): void {
    for (const live of this.lives.values()) live.unsubscribe();
    this.latest.clear();
  }

  /** What stays the same is not drawn again. */
  private change(index: number, change: object): void {
    const record = this.latest.get(index)!;
    const isNews = !this.records().has(index) || Object.keys(changedFields(record, change)).length;
    if (isNews) this.place(index, { ...record, ...change });
  }
}
