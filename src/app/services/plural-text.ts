/** Texts for a count: for exactly one ("=0", "=1") and for any other; "#" stands for the count. */
export type PluralTexts = Readonly<Record<'other' | `=${number}`, string>>;

export const pluralText = (texts: PluralTexts, count: number): string =>
  (texts[`=${count}`] ?? texts.other).replaceAll('#', String(count));
