import type { Resource } from '@app/feature/bound-rows';
import { type Choice, countedChoices } from '@app/forms';

/** Timers or feeders to choose from, which people count from 1, after the text for none. */
export const numberedChoices = (none: string, all: readonly Resource[]): Choice<number>[] => [
  { value: -1, text: none },
  ...countedChoices(all.map(({ resourceIndex }) => resourceIndex)),
];
