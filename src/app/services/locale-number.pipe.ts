import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { AppLanguage } from './app-language';

/**
 * Writes a number the way of the app's locale. `digits` is the number of decimals, or "m.f-g": at least m digits before
 * and f to g after the separator. What is no number gives an empty text.
 */
@Injectable({ providedIn: 'root' })
@Pipe({ name: 'localeNumber' })
export class LocaleNumberPipe implements PipeTransform {
  private readonly language = inject(AppLanguage);
  private readonly formats = new Map<number | string, Intl.NumberFormat>();

  transform(value: number | string | null | undefined, digits: number | string = '1.0-3'): string {
    const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
    if (typeof number !== 'number' || Number.isNaN(number)) return '';
    let format = this.formats.get(digits);
    if (!format) this.formats.set(digits, (format = new Intl.NumberFormat(this.language.locale, options(digits))));
    return format.format(number);
  }
}

function options(digits: number | string): Intl.NumberFormatOptions {
  // A value that rounds to 0 has no sign.
  const signDisplay = 'negative';
  if (typeof digits === 'number') return { minimumFractionDigits: digits, maximumFractionDigits: digits, signDisplay };
  const [whole = 1, least = 0, most = 3] = digits.split(/[.-]/).map(Number);
  return {
    minimumIntegerDigits: Math.max(1, whole),
    minimumFractionDigits: least,
    maximumFractionDigits: Math.max(least, most),
    signDisplay,
  };
}
