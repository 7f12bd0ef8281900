import { Injectable } from '@angular/core';
import { TranslateLoader, type TranslationObject } from '@ngx-translate/core';
import { defer, map, of, type Observable } from 'rxjs';
import en from '@app/texts/en';

/** Each language's texts are loaded when it is first used, but for English: every start needs it, to stand in for the others. */
const dictionaries: Record<string, () => Promise<{ default: TranslationObject }>> = {
  en: async () => ({ default: en }),
  de: () => import('@app/texts/de'),
  fr: () => import('@app/texts/fr'),
  zh: () => import('@app/texts/zh'),
  it: () => import('@app/texts/it'),
  es: () => import('@app/texts/es'),
  nl: () => import('@app/texts/nl'),
};

/** Hands the app's dictionaries to the translation service; an unknown language has none and falls back to English. */
@Injectable()
export class TranslationLoader implements TranslateLoader {
  getTranslation(language: string): Observable<TranslationObject> {
    const load = dictionaries[language.toLowerCase()];
    return load ? defer(load).pipe(map((dictionary) => dictionary.default)) : of({});
  }
}
