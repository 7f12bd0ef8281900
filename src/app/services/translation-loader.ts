import { Injectable } from '@angular/core';
import { TranslateLoader, type TranslationObject } from '@ngx-translate/core';
import { defer, of, type Observable } from 'rxjs';
import en from '@app/texts/en.json';
import { urls } from '@app/texts/urls';
import { CONSTANTS } from '@core/model/constants';

/** Hands the app's own texts to the translation service; an unknown language has none and falls back to English. */
@Injectable()
export class TranslationLoader implements TranslateLoader {
  getTranslation(tag: string): Observable<TranslationObject> {
    const language = tag.toLowerCase();
    const isKnown = (CONSTANTS.APP_LANGUAGES as readonly string[]).includes(language);
    return isKnown ? defer(async () => ({ ...(await textsIn(language)), URLS: urls(language) })) : of({});
  }
}

/** Each language is loaded when it is first used, but for English: every start needs it, to stand in for the others. */
async function textsIn(language: string): Promise<TranslationObject> {
  return language === 'en' ? en : (await import(`../texts/${language}.json`)).default;
}
