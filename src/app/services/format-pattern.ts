type Part = Intl.DateTimeFormatPart;

const SAMPLE = new Date(2022, 0, 1, 1, 1, 1);

/** How the date library writes what the platform's formatter writes, for example DD.MM.YY for a short German date. */
export function formatPattern(
  locale: string,
  style: Intl.DateTimeFormatOptions,
  choose = (parts: Part[]): Part[] => parts,
): string {
  // The date library knows one calendar and one set of digits.
  const formatter = new Intl.DateTimeFormat(locale, { calendar: 'gregory', numberingSystem: 'latn', ...style });
  const hour = formatter.resolvedOptions().hour12 ? 'hh' : 'HH';
  const tokens: Partial<Record<Part['type'], (text: string) => string>> = {
    day: () => 'DD',
    month: (text) => (/^\d+$/.test(text) ? 'MM' : text.length > 3 ? 'MMMM' : 'MMM'),
    year: (text) => (text.length > 2 ? 'YYYY' : 'YY'),
    hour: () => hour,
    minute: () => 'mm',
    second: () => 'ss',
    dayPeriod: (text) => (/^[ap]/.test(text) ? 'a' : 'A'),
    // Letters would be read as tokens.
    literal: (text) => text.replace(/\s/g, ' ').replace(/\p{L}+/gu, '[$&]'),
  };
  return choose(formatter.formatToParts(SAMPLE))
    .map(({ type, value }) => tokens[type]?.(value) ?? '')
    .join('');
}

/** Leaves the year out of a date, with the separators that belonged to it. */
export function withoutYear(parts: Part[]): Part[] {
  const isSeparator = (part?: Part) => part?.type === 'literal';
  const single = parts
    .filter(({ type }) => type !== 'year')
    .filter((part, at, rest) => !isSeparator(part) || !isSeparator(rest[at - 1]));
  return single.filter((part, at) => !isSeparator(part) || (at > 0 && at < single.length - 1));
}
