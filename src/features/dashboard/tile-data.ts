import { computed, signal } from '@angular/core';
import type { Resource } from '@app/feature/bound-rows';
import type { Listed } from '@app/feature/device-resources';
import { KnownRecords } from '@app/feature/known-records';

/** What the board has read for one tile. */
export class TileData extends KnownRecords<Resource> {
  /** The device has had time to answer. */
  readonly isDue = signal(false);
  /** Names of what has not answered in time; empty ones for what has none. */
  readonly unanswered = computed(() => (this.isDue() ? this.missing().map(({ name = '' }) => name) : []));
  /** How many are still on their way when the first ones have come. */
  readonly awaited = computed(() => (this.records().size && !this.isDue() ? this.missing().length : 0));
  /** There is something to show, or it is known that there is nothing. */
  readonly loaded = computed(() => this.isDue() || !this.missing().length || this.records().size > 0);

  constructor() {
    super();
    // Until the device has told what there is, something without a name.
    this.wanted.set([{ resourceIndex: -1 }]);
  }

  override want(resources: readonly Listed<Resource>[]): void {
    if (!this.unanswered().length) this.isDue.set(false);
    super.want(resources);
  }

  /** Found to be something that the user doesn't want to see. */
  leaveOut({ resourceIndex }: Resource): void {
    this.wanted.update((resources) => resources?.filter((one) => one.resourceIndex !== resourceIndex));
  }
}
