import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { firstValueFrom, forkJoin } from 'rxjs';
import { CONSTANTS } from '@core/model/constants';
import { Language } from '@platform/language';
import { calendarNames } from './calendar-names';
import { formatLocale } from './locale';
import { SettingsProvider } from './settings';

const DEFAULT_LANGUAGE = 'en';

/** The language of the app's texts, and the locale of its dates and numbers. */
@Injectable({ providedIn: 'root' })
export class AppLanguage {
  private readonly settings = inject(SettingsProvider);
  private readonly translate = inject(TranslateService);
  private readonly phone = inject(Language);

  /** Follows the phone's region, not the language of the texts. */
  locale = DEFAULT_LANGUAGE;
  /** Of dates with names in them: these are in the language of the texts, in the order of the phone's region. */
  namesLocale = DEFAULT_LANGUAGE;

  /**
   * Takes the saved language, else the phone's, and loads its texts. Belongs to the start of the app, when the settings
   * are loaded: screens keep the formats they were built with, so a change of language takes a restart.
   */
  async initAppLanguage(): Promise<void> {
    const phone = await this.phone.tag().catch(() => undefined);
    const saved = this.settings.allSettings().Language;
    const wanted = (saved ?? phone?.split('-')[0] ?? DEFAULT_LANGUAGE).toLowerCase();
    const language = (CONSTANTS.APP_LANGUAGES as readonly string[]).includes(wanted) ? wanted : DEFAULT_LANGUAGE;

    await firstValueFrom(forkJoin([this.translate.setFallbackLang(DEFAULT_LANGUAGE), this.translate.use(language)]));
    document.documentElement.lang = language;
    this.locale = formatLocale(phone);
    this.namesLocale = new Intl.Locale(language, { region: new Intl.Locale(this.locale).maximize().region }).toString();
    dayjs.locale(this.locale, calendarNames(this.translate));
    // Nobody waits for a slow store.
    if (language !== saved) void this.settings.saveValue('Language', language);
  }
}
