/*
 * Puts together the name, the main text and the further lines that are shown for one entry of a
 * series. Entries of types with a measured value show that value, others their title.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { eventTexts } from '../event-texts';
import { getDisplayValue, typeOf } from '../logbook-model';
import type { LogbookSeries } from '../logbook-series';

const LONGEST_COMMENT = 250;

/** What people read of an entry in a chart. Made in a field of a component. */
export class PointTexts {
  private readonly texts = eventTexts();
  private readonly numbers = inject(LocaleNumberPipe);
  private readonly translate = inject(TranslateService);

  of({ category, durations, event: eventAt }: LogbookSeries, place: number) {
    // Called apart from its series, so `event` of a series must not rely on `this`.
    const event = eventAt(place);
    const { Title = '', Comment = '' } = event.extendedPara;
    const hasValue = typeOf(category).ChartOptions.Value === undefined;
    // Empty lines are filtered out at the end, so an entry without a comment gets no blank one.
    return {
      name: category.SourceName,
      text: hasValue ? this.texts.valueText(getDisplayValue(event, category), category) : Title,
      more: [
        ...(durations ? this.ofDose(event) : []),
        Comment.length > LONGEST_COMMENT ? `${Comment.slice(0, LONGEST_COMMENT)}...` : Comment,
      ].filter(Boolean),
    };
  }

  /**
   * Missing values count as 0. With 12.5 and 10 as the first two values, the adjustment is 2.5 mL.
   */
  private ofDose({ floatValue1, floatValue2, floatValue3 }: ReturnType<LogbookSeries['event']>): string[] {
    const text = (key: string, value: number, decimals: number, unit: string) =>
      `${this.translate.instant(key)}: ${this.numbers.transform(value, decimals)} ${unit}`;
    return [
      text('GRAPH.ADJUSTMENT', (floatValue1 ?? 0) - (floatValue2 ?? 0), 1, 'mL'),
      text('GRAPH.DURATION', floatValue3 ?? 0, 0, 's'),
    ];
  }
}
