/** Regions whose language isn't told by their name. */
const LANGUAGE_OF_REGION: Record<string, string> = { US: 'en', AT: 'de', CH: 'de', NO: 'nb', DK: 'da', MY: 'ms' };

/**
 * The locale of the app's dates and numbers. The region decides: a phone set to English in Austria writes dates the
 * Austrian way. A region that has no language of its own name leaves the decision to the phone's language.
 */
export function formatLocale(phone: string | undefined, fallback = 'en'): string {
  try {
    const locale = new Intl.Locale((phone ?? fallback).replaceAll('_', '-'));
    const candidates = [languageOfRegion(locale.region), locale.toString(), locale.language, fallback];
    return Intl.DateTimeFormat.supportedLocalesOf(candidates.filter((name) => name !== undefined))[0] ?? fallback;
  } catch {
    // No locale's name at all.
    return fallback;
  }
}

function languageOfRegion(region: string | undefined): string | undefined {
  if (!region) return undefined;
  const sameName = region.toLowerCase();
  const spoken = new Intl.Locale(`und-${region}`).maximize().language;
  return LANGUAGE_OF_REGION[region] ?? (spoken === sameName ? sameName : undefined);
}
