import { signal } from '@angular/core';
import { changedFields } from '@app/forms/changed-fields';
import { Subscription } from 'rxjs';

/** What the board has read from one source. */
export class TileData {
  /** By the number of the resource. Changed in place: who follows the device's live values needs the records as they are. */
  private readonly byIndex = new Map<number, unknown>();
  readonly records = signal<ReadonlyMap<number, unknown>>(this.byIndex, { equal: () => false });
  /** There is something to show, or it is known that there is nothing. */
  readonly loaded = signal(false);
  /** Names of what has not answered in time; empty ones for what has none. */
  readonly unanswered = signal<readonly string[]>([]);
  live = new Subscription();

  /** Forgets all other records. */
  keep(indexes: readonly number[]): void {
    for (const index of this.byIndex.keys()) if (!indexes.includes(index)) this.byIndex.delete(index);
    this.records.set(this.byIndex);
    this.loaded.set(this.byIndex.size > 0 || !indexes.length || this.unanswered().length > 0);
  }

  place(index: number, record: unknown): void {
    this.byIndex.set(index, record);
    this.records.set(this.byIndex);
    this.loaded.set(true);
  }

  drop(index: number): void {
    if (this.byIndex.delete(index)) this.records.set(this.byIndex);
  }

  /** What stays the same is not drawn again. */
  change(index: number, change: object): void {
    const record = this.byIndex.get(index);
    if (record && Object.keys(changedFields(record, change)).length) this.place(index, { ...record, ...change });
  }
}
