import { inject } from '@angular/core';
import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc';
import { LocaleFormats } from '@app/services/locale-formats';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';

dayjs.extend(utc);

/** How a chart writes numbers, and times in milliseconds. */
export interface ChartTexts {
  readonly number: (value: number) => string;
  /** Below an axis: the time of day, or at midnight the new day. */
  readonly tick: (time: number) => string;
  /** Whole, with its date. */
  readonly moment: (time: number) => string;
}

/** In a component's constructor: as the user writes them. */
export function chartTexts(): ChartTexts {
  const formats = inject(LocaleFormats);
  const numbers = inject(LocaleNumberPipe);
  return {
    number: (value) => numbers.transform(value),
    tick: (time) => {
      const at = dayjs.utc(time);
      return at.format(at.hour() || at.minute() ? formats.TIME_FORMAT : formats.SHORT_DAY_MONTH_FORMAT);
    },
    moment: (time) => dayjs.utc(time).format(formats.getLocaleFormat('lll')),
  };
}
