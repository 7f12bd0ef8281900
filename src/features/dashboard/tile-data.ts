import { computed, signal } from '@angular/core';
import type { Resource } from '@app/feature/bound-rows';
import type { Change } from '@app/feature/device-resources';
import { changedFields } from '@app/forms/changed-fields';

/** One thing that a tile can show, with what people call it. */
interface TileResource extends Resource {
  readonly name: string;
}

/** What the board has read for one tile. */
export class TileData {
  /** What is shown, by the index of the resource. */
  readonly records = signal<ReadonlyMap<number, Resource>>(new Map());
  /** What there is to show. Until the device has told it, something without a name. */
  private readonly wanted = signal<readonly TileResource[]>([{ resourceIndex: -1, name: '' }]);
  private readonly missing = computed(() =>
    this.wanted().filter(({ resourceIndex }) => !this.records().has(resourceIndex)),
  );
  /** The device has had time to answer. */
  readonly isDue = signal(false);
  /** Names of what has not answered in time; empty ones for what has none. */
  readonly unanswered = computed(() => (this.isDue() ? this.missing().map(({ name }) => name) : []));
  /** How many are still on their way when the first ones have come. */
  readonly awaited = computed(() => (this.records().size && !this.isDue() ? this.missing().length : 0));
  /** There is something to show, or it is known that there is nothing. */
  readonly loaded = computed(() => this.isDue() || !this.missing().length || this.records().size > 0);

  /** Sets what there is to show, and forgets all else. */
  want(resources: readonly TileResource[]): void {
    if (!this.unanswered().length) this.isDue.set(false);
    const isWanted = (index: number) => resources.some(({ resourceIndex }) => resourceIndex === index);
    this.records.update((records) => new Map([...records].filter(([index]) => isWanted(index))));
    this.wanted.set(resources);
  }

  /** Found to be something that the user doesn't want to see. */
  leaveOut({ resourceIndex }: Resource): void {
    this.wanted.update((resources) => resources.filter((one) => one.resourceIndex !== resourceIndex));
  }

  place(record: Resource): void {
    this.records.update((records) => new Map(records).set(record.resourceIndex, record));
  }

  /** What stays the same is not drawn again. */
  change(change: Change<Resource>): void {
    const record = this.records().get(change.resourceIndex);
    if (record && Object.keys(changedFields(record, change)).length) this.place({ ...record, ...change });
  }
}
