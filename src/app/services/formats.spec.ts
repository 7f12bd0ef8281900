/*
 * Checks two steps that build on each other: which locale a phone's language tag leads to, and
 * which date library patterns are derived from a locale. The expected patterns rest on the locale
 * data of the runtime that runs the tests.
 */
import { expect, it } from 'vitest';
import { formatPattern, withoutYear } from './format-pattern';
import { formatLocale } from './locale';

// The region is asked first: en-AT gives de. SE names no language by itself, as Swedish is sv, so
// sv-SE stays whole. An unsupported xx and a malformed C both end at the fallback.
it.each([
  // phone, locale of dates and numbers
  ['en-US', 'en'],
  ['en-GB', 'en-GB'],
  ['en-AT', 'de'],
  ['fr-CH', 'de'],
  ['nn-NO', 'nb'],
  ['sv-SE', 'sv-SE'],
  ['nl-BE', 'nl-BE'],
  ['pt-BR', 'pt-BR'],
  ['zh-Hans-CN', 'zh-Hans-CN'],
  ['es-419', 'es-419'],
  ['de_DE', 'de'],
  ['it', 'it'],
  ['xx', 'en'],
  ['C', 'en'],
  [undefined, 'en'],
])('writes dates and numbers of a phone set to %s like %s', (phone, locale) => {
  expect(formatLocale(phone)).toBe(locale);
});

// A month that isn't all digits is judged by its length: the Korean one is a digit with a letter,
// two characters, hence MMM even in the long format.
it.each([
  ['en', 'hh:mm A', 'MM/DD/YY', 'MM/DD', 'MMMM DD, YYYY', 'MMMM DD'],
  ['en-GB', 'HH:mm', 'DD/MM/YYYY', 'DD/MM', 'DD MMMM YYYY', 'DD MMMM'],
  ['en-AU', 'hh:mm a', 'DD/MM/YY', 'DD/MM', 'DD MMMM YYYY', 'DD MMMM'],
  ['de', 'HH:mm', 'DD.MM.YY', 'DD.MM', 'DD. MMMM YYYY', 'DD. MMMM'],
  ['fr', 'HH:mm', 'DD/MM/YYYY', 'DD/MM', 'DD MMMM YYYY', 'DD MMMM'],
  ['es', 'HH:mm', 'DD/MM/YY', 'DD/MM', 'DD [de] MMMM [de] YYYY', 'DD [de] MMMM'],
  ['it', 'HH:mm', 'DD/MM/YY', 'DD/MM', 'DD MMMM YYYY', 'DD MMMM'],
  ['nl', 'HH:mm', 'DD-MM-YYYY', 'DD-MM', 'DD MMMM YYYY', 'DD MMMM'],
  ['zh-CN', 'HH:mm', 'YYYY/MM/DD', 'MM/DD', 'YYYY[年]MM[月]DD[日]', 'MM[月]DD[日]'],
  ['sv-SE', 'HH:mm', 'YYYY-MM-DD', 'MM-DD', 'DD MMMM YYYY', 'DD MMMM'],
  ['da', 'HH.mm', 'DD.MM.YYYY', 'DD.MM', 'DD. MMMM YYYY', 'DD. MMMM'],
  ['bg', 'HH:mm', 'DD.MM.YY [г].', 'DD.MM', 'DD MMMM YYYY [г].', 'DD MMMM'],
  ['ko', 'A hh:mm', 'YY. MM. DD.', 'MM. DD', 'YYYY[년] MMM DD[일]', 'MMM DD[일]'],
])('knows the formats of %s', (locale, time, short, shortDay, long, longDay) => {
  // In the order of the columns. For de the third drops the year from DD.MM.YY and then the point
  // left at the end, which gives DD.MM.
  const formats = [
    formatPattern(locale, { timeStyle: 'short' }),
    formatPattern(locale, { dateStyle: 'short' }),
    formatPattern(locale, { dateStyle: 'short' }, withoutYear),
    formatPattern(locale, { dateStyle: 'long' }),
    formatPattern(locale, { day: 'numeric', month: 'long' }),
  ];
  expect(formats).toEqual([time, short, shortDay, long, longDay]);
});
