import type { Segment } from '@app/widgets/segment-bar';

/** The pages of a long list, for the segment bar: "1-16", "17-24". Each has the index of its first entry for a value. */
export const paged = (count: number, size: number): Segment[] =>
  Array.from({ length: Math.ceil(count / size) }, (_, page) => {
    const first = page * size;
    return { value: `${first}`, text: `${first + 1}-${Math.min(first + size, count)}` };
  });
