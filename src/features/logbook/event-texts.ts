import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { pluralText } from '@app/services/plural-text';
import {
  getDisplayPrecision,
  getDisplayUnit,
  getDisplayValue,
  type LogbookCategory,
  type LogbookEvent,
  typeOf,
} from './logbook-model';
import { isReminder } from './reminders';

/** In a component's constructor: how entries are told in lists and charts. */
export function eventTexts() {
  const [numbers, translate] = [inject(LocaleNumberPipe), inject(TranslateService)];

  const valueText = (value: number | null, category: LogbookCategory): string =>
    `${numbers.transform(value, getDisplayPrecision(category)) || '---'} ${getDisplayUnit(category)}`.trim();

  /** What an entry is about, without the name of its category where it has a title of its own. */
  const getEventTitle = (event: LogbookEvent, category: LogbookCategory): string => {
    const { EventComponents: parts } = typeOf(category);
    const { Title = '', DurationInMinutes = 0 } = event.extendedPara;
    if (isReminder(event)) return category.SourceName;
    const name = parts?.Titel ? Title : category.SourceName;
    if (!parts || parts.MeasurementValues) return `${name}: ${valueText(getDisplayValue(event, category), category)}`;
    if (!parts.Duration || !DurationInMinutes) return name;
    const minutes = pluralText(translate.instant('LOGBOOK.VIEW_EVENTS.MINUTES'), DurationInMinutes);
    return `${name}: ${minutes}`;
  };
  return { valueText, getEventTitle };
}
