/** The numbers of the bits that are set in a word, from the lowest on. */
export const bitsOf = (word: number): number[] =>
  Array.from({ length: 32 }, (_, bit) => bit).filter((bit) => (word >>> bit) & 1);

/** The word in which these bits are set. */
export const wordOf = (bits: readonly number[]): number => bits.reduce((word, bit) => word | (1 << bit), 0);
