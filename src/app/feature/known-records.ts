import { computed, signal } from '@angular/core';
import { changedFields } from '@app/forms/changed-fields';
import type { Resource } from './bound-rows';
import type { Change, Listed } from './device-resources';

/** What a list or a tile shows, as far as the device has told it. */
export class KnownRecords<R extends Resource> {
  /** By the index of their resource. */
  readonly records = signal<ReadonlyMap<number, R>>(new Map());
  /** What there is to show, once that is known. */
  readonly wanted = signal<readonly Listed<R>[] | undefined>(undefined);
  readonly missing = computed(() =>
    (this.wanted() ?? []).filter(({ resourceIndex }) => !this.records().has(resourceIndex)),
  );

  /** Sets what there is to show, and forgets all else. */
  want(resources?: readonly Listed<R>[]): void {
    const isWanted = (index: number) => resources?.some(({ resourceIndex }) => resourceIndex === index);
    this.records.update((records) => new Map([...records].filter(([index]) => isWanted(index))));
    this.wanted.set(resources);
  }

  place(record: R): void {
    this.records.update((records) => new Map(records).set(record.resourceIndex, record));
  }

  /** What stays the same is not drawn again. */
  change(change: Change<R>): void {
    const record = this.records().get(change.resourceIndex);
    if (record && Object.keys(changedFields(record, change as R)).length) this.place({ ...record, ...change });
  }
}
