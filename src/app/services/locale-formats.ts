import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AppLanguage } from './app-language';
import { calendarNames } from './calendar-names';
import { formatPattern, withoutYear } from './format-pattern';

/**
 * The app's formats of dates and times, as texts for the date library. Built on first use, when the app's language is
 * set, and then fixed: another language takes effect with the next start.
 */
@Injectable({ providedIn: 'root' })
export class LocaleFormats {
  readonly LOCALE = inject(AppLanguage).locale;

  /** 14:05 */
  readonly TIME_FORMAT = formatPattern(this.LOCALE, { timeStyle: 'short' });
  /** 14:05:09 */
  readonly TIME_FORMAT_S = formatPattern(this.LOCALE, { timeStyle: 'medium' });
  /** 05.03.27 */
  readonly SHORT_DATE_FORMAT = formatPattern(this.LOCALE, { dateStyle: 'short' });
  /** 05. March 2027 */
  readonly LONG_DATE_FORMAT = formatPattern(this.LOCALE, { dateStyle: 'long' });
  /** 05.03 */
  readonly SHORT_DAY_MONTH_FORMAT = formatPattern(this.LOCALE, { dateStyle: 'short' }, withoutYear);
  /** 05. March */
  readonly LONG_DAY_MONTH_FORMAT = formatPattern(this.LOCALE, { day: 'numeric', month: 'long' });
  readonly DURATION_TIME_FORMAT = 'HH:mm';
  readonly DURATION_TIME_FORMAT_S = 'HH:mm:ss';

  private readonly names = calendarNames(inject(TranslateService));
  readonly MONTH_NAMES: readonly string[] = this.names.months;
  readonly SHORT_MONTH_NAMES: readonly string[] = this.names.monthsShort;

  private readonly short: Readonly<Record<string, string>> = {
    LT: this.TIME_FORMAT,
    LTS: this.TIME_FORMAT_S,
    L: this.SHORT_DATE_FORMAT,
    LL: this.LONG_DATE_FORMAT,
    lll: formatPattern(this.LOCALE, { dateStyle: 'medium', timeStyle: 'short' }),
    /** A day of any year. */
    'C:DM': this.LONG_DAY_MONTH_FORMAT,
  };

  /** The format behind a short name (LT, LTS, L, LL, lll, C:DM); any other text is a format itself. */
  getLocaleFormat(name: string): string {
    return this.short[name] ?? name;
  }
}
