/*
 * Starts the app's language with a stubbed phone and store, then checks what follows from it:
 * texts, date patterns, and numbers written and read. Texts follow the saved or the phone's
 * language, while patterns and marks follow the region, so the two can differ in one sentence.
 */
import { TestBed } from '@angular/core/testing';
import {
  provideTranslateLoader,
  provideTranslateParser,
  provideTranslateService,
  TranslateService,
} from '@ngx-translate/core';
import dayjs from 'dayjs';
import { expect, it } from 'vitest';
import { KeyValueStore } from '@platform/key-value-store';
import { Language } from '@platform/language';
import { AppLanguage } from './app-language';
import { LocaleDateFormatPipe } from './locale-date-format.pipe';
import { LocaleFormats } from './locale-formats';
import { LocaleNumberPipe } from './locale-number.pipe';
import { SettingsProvider } from './settings';
import { TextValues } from './text-values';
import { TranslationLoader } from './translation-loader';

/** Starts on a phone with this language, or on one that doesn't tell it. */
async function startOn(phone: string | undefined, saved?: string): Promise<void> {
  // A phone that doesn't tell its language is a rejected promise, not an undefined tag.
  const tag = async () => phone ?? Promise.reject(new Error('not here'));
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService({
        loader: provideTranslateLoader(TranslationLoader),
        parser: provideTranslateParser(TextValues),
      }),
      { provide: Language, useValue: { tag } },
      {
        provide: KeyValueStore,
        useValue: { get: async () => saved && { Language: saved }, set: async () => undefined },
      },
    ],
  });
  // Await the whole start before injecting LocaleFormats or a pipe: the formats are built once
  // from the locale they find then.
  await TestBed.inject(SettingsProvider).loaded();
  await TestBed.inject(AppLanguage).initAppLanguage();
}

// Names and pattern come from different sources: en-US with es saved puts a Spanish month into the
// American order, and pt-BR, whose texts fall back to English, puts March between the Portuguese
// words.
it.each([
  // phone, saved, language of the app, its Yes, a date
  ['de-DE', undefined, 'de', 'Ja', '05. März 2027'],
  ['de-DE', 'en', 'en', 'Yes', '05. March 2027'],
  ['en-US', 'es', 'es', 'Sí', 'marzo 05, 2027'],
  ['es-ES', undefined, 'es', 'Sí', '05 de marzo de 2027'],
  ['pt-BR', undefined, 'en', 'Yes', '05 de March de 2027'],
  [undefined, undefined, 'en', 'Yes', 'March 05, 2027'],
])('speaks on a phone set to %s with %s saved', async (phone, saved, language, yes, date) => {
  await startOn(phone, saved);
  const { LONG_DATE_FORMAT } = TestBed.inject(LocaleFormats);
  expect([
    TestBed.inject(SettingsProvider).allSettings().Language,
    TestBed.inject(TranslateService).instant('SHARED.BUTTONS.YES'),
    dayjs('2027-03-05').format(LONG_DATE_FORMAT),
  ]).toEqual([language, yes, date]);
});

// With en-DE the region makes the number locale de, so 1.5 becomes 1,5 inside an English sentence.
it('writes names in the language of the texts, and numbers in them as they are written in the region', async () => {
  await startOn('en-DE');
  const { namesLocale } = TestBed.inject(AppLanguage);
  expect([
    new Date(2027, 2, 5).toLocaleDateString(namesLocale, { dateStyle: 'medium' }),
    TestBed.inject(TranslateService).instant('SHARED.IN_STEPS', { step: 1.5 }),
  ]).toEqual(['5 Mar 2027', 'Only in steps of 1,5']);
});

// The offset is cut off and the rest read as UTC, so 23:30+02:00 stays 23:30 in any time zone the
// tests run in. A date alone has no offset to cut, and "dd H:m" is no short name, so it serves as
// the format itself.
it('shows dates and times as they are written in the value', async () => {
  await startOn('de-DE');
  // The pipe injects its formats in a field initializer, which fails outside an injection context.
  const pipe = TestBed.runInInjectionContext(() => new LocaleDateFormatPipe());
  expect([
    pipe.transform('2027-03-05T23:30:00+02:00', 'LT'),
    pipe.transform('2027-03-05T23:30:09-1100', 'LTS'),
    pipe.transform('2027-03-05T00:10:00Z', 'C:DM'),
    pipe.transform('2027-03-05', 'L'),
    pipe.transform('2027-03-05T23:30:00+02:00', 'dd H:m'),
    pipe.transform('', 'LT'),
  ]).toEqual(['23:30', '23:30:09', '05. März', '05.03.27', 'Fr 23:30', '']);
});

// -0.001 rounds to zero and loses its sign. "0.2-2" still writes a digit before the comma, since
// at least one is enforced. Texts that are empty or no number give an empty text, not 0 or NaN.
it.each([
  [1234.5678, undefined, '1.234,568'],
  [5, undefined, '5'],
  [5, 2, '5,00'],
  ['0.5', '0.2-2', '0,50'],
  [-0.001, 2, '0,00'],
  [0, '1.1-1', '0,0'],
  [null, undefined, ''],
  ['', 2, ''],
  ['---', 2, ''],
])('writes the number %s with %s decimals as %s', async (value, digits, text) => {
  await startOn('de-DE');
  expect(TestBed.inject(LocaleNumberPipe).transform(value, digits)).toBe(text);
});

// Three digits after the other locale's mark may be thousands, so 1.000 is refused in de while
// 1,025 is read with its own mark. A leading zero can't start a thousands group, so -0,005 counts
// in en.
it.each([
  // locale, typed, number
  ['de', '25,4', 25.4],
  ['de', '25.4', 25.4],
  ['de', '1.000', NaN],
  ['de', '1,025', 1.025],
  ['en', '1.025', 1.025],
  ['en', '1,000', NaN],
  ['en', '-0,005', -0.005],
  ['en', '1,000.5', NaN],
  ['en', ' 8.1 ', 8.1],
  ['en', ' 1,000 ', NaN],
  ['en', '', NaN],
])('reads in %s what was typed as %j', (locale, text, number) => {
  // Reading needs nothing but the locale, which decides the decimal mark, so no start is needed
  // here.
  TestBed.configureTestingModule({ providers: [{ provide: AppLanguage, useValue: { locale } }] });
  // toBe compares like Object.is, so NaN equals NaN.
  expect(TestBed.inject(LocaleNumberPipe).read(text)).toBe(number);
});
