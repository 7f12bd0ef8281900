import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc';
import { LocaleFormats } from './locale-formats';

dayjs.extend(utc);

/** Shows a date-time text in the app's format, at the time that is written in it, whatever the phone's time zone. */
@Injectable({ providedIn: 'root' })
@Pipe({ name: 'localeDateFormat' })
export class LocaleDateFormatPipe implements PipeTransform {
  private readonly formats = inject(LocaleFormats);

  transform(value: string | null | undefined, format: string): string {
    if (!value) return '';
    const asWritten = value.replace(/(T.*?)(Z|[+-]\d\d:?\d\d)$/, '$1');
    return dayjs.utc(asWritten).format(this.formats.getLocaleFormat(format));
  }
}
