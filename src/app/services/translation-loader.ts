import { Injectable } from '@angular/core';
import { TranslateLoader, type TranslationObject } from '@ngx-translate/core';
import { defer, map, of, type Observable } from 'rxjs';

/** Each language's texts are a chunk of their own, loaded when the language is first used. */
const dictionaries: Record<string, () => Promise<{ default: TranslationObject }>> = {
  en: () => import('@app/texts/en'),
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
