import type { Choice } from '@app/forms';

/** MHz at which the first channel lies, and from one to the next. */
const FIRST_FREQUENCY = 2405;
const CHANNEL_WIDTH = 5;

/** The channels on which devices talk to each other by radio. */
export const radioChannels = ({
  ChannelMin,
  ChannelMax,
}: {
  ChannelMin: number;
  ChannelMax: number;
}): Choice<number>[] =>
  Array.from({ length: ChannelMax - ChannelMin + 1 }, (_, i) => {
    const value = ChannelMin + i;
    return { value, text: `${value} (${FIRST_FREQUENCY + CHANNEL_WIDTH * i} MHz)` };
  });
