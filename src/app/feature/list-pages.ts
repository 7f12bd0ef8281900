import { computed, signal } from '@angular/core';
import type { Segment } from '@app/widgets/segment-bar';

/** The pages of a long list, for a segment bar: "1-16", "17-24". A short one needs none. */
export class ListPages {
  private readonly count = signal(0);
  /** Each page has the place of its first entry for a value. */
  readonly chosen = signal('0');

  readonly segments = computed((): Segment[] => {
    const [count, size] = [this.count(), this.size];
    return Array.from({ length: count > size ? Math.ceil(count / size) : 0 }, (_, page) => {
      const first = page * size;
      return { value: `${first}`, text: `${first + 1}-${Math.min(first + size, count)}` };
    });
  });

  constructor(private readonly size = Infinity) {}

  /** What stands on the chosen page. */
  cut<T>(all: readonly T[]): readonly T[] {
    this.count.set(all.length);
    const first = Number(this.chosen());
    return all.slice(first, first + this.size);
  }
}
