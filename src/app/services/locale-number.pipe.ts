import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { isNumber } from '@core/model/validation-predicates';
import { AppLanguage } from './app-language';
import type { NumberInput } from './number-keyboard';

/** For all pipes: a list has one in each of its rows, and a format takes long to make. */
const formats = new Map<string, Intl.NumberFormat>();

/**
 * Writes a number the way of the app's locale. `digits` is the number of decimals, or "m.f-g": at least m digits before
 * and f to g after the separator. What is no number gives an empty text.
 */
@Injectable({ providedIn: 'root' })
@Pipe({ name: 'localeNumber' })
export class LocaleNumberPipe implements PipeTransform {
  private readonly language = inject(AppLanguage);

  transform(value: number | string | null | undefined, digits: number | string = '1.0-3'): string {
    const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
    if (typeof number !== 'number' || Number.isNaN(number)) return '';
    const { locale } = this.language;
    const key = `${locale} ${digits}`;
    let format = formats.get(key);
    if (!format) formats.set(key, (format = new Intl.NumberFormat(locale, options(digits))));
    return format.format(number);
  }

  /** A plain number ("1234.5") as it stands in an input: with the locale's decimal mark, and without thousands marks. */
  typed(plain: string, type?: NumberInput['type']): string {
    return plain.replace('.', this.mark(type));
  }

  /**
   * What was typed; not-a-number when it can't be read. A phone's keyboard may have another decimal mark than the app,
   * so both count, except where the other one may stand for thousands: 1,000 is no 1.
   */
  read(text: string, type?: NumberInput['type']): number {
    const foreign = this.mark(type) === ',' ? '.' : ',';
    const [whole = '', decimals = ''] = text.trim().split(foreign);
    if (/^-?[1-9]\d{0,2}$/.test(whole) && decimals.length === 3) return NaN;
    const plain = text.trim().replace(',', '.');
    return isNumber(plain) ? Number(plain) : NaN;
  }

  /** An input of the type "number" has a point in every language: what people see there is written by the browser. */
  private mark(type?: NumberInput['type']): string {
    return type !== 'number' && this.transform(0.5, 1).includes(',') ? ',' : '.';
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
