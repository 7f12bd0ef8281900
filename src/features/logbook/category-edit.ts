import { getCategoryType } from './category-types';
import { DEFAULT_COLOR, type LogbookCategory, type RepeatUnit } from './logbook-model';
import type { MeasuringChoices } from './measuring-choices';

/** A category as people enter it. */
export interface CategoryEdit {
  SensorType: number;
  name: string;
  color: string;
  comment: string;
  /** Names in the user's language, or `OTHER` where people write their own. */
  parameter: string;
  unit: string;
  ownUnit: string;
  precision: number;
  reminds: boolean;
  next: string;
  repeats: boolean;
  repeat: number | null;
  repeatUnit: RepeatUnit;
}

/** There the reminder can't be switched off. */
export function remindsAlways(type: number): boolean {
  const { ReminderSettings, EnableReminder } = getCategoryType(type).CategoryComponents;
  return !!ReminderSettings && !EnableReminder;
}

/** The proposed time is for a category that doesn't remind yet, or no more. */
export function editOf(category: LogbookCategory, measuring: MeasuringChoices, proposed: string): CategoryEdit {
  const { SensorType, SourceName, Unit1, Precision1, NextReminder_ISO8601: next, extendedPara } = category;
  const { Comment = '', Color = DEFAULT_COLOR, Repeat = 0, RepeatUnit } = extendedPara;
  const parameter = measuring.chosen(measuring.parameters, SourceName);
  return {
    SensorType,
    name: SourceName,
    color: Color,
    comment: Comment,
    parameter,
    unit: measuring.chosen(measuring.unitsOf(parameter), Unit1),
    ownUnit: Unit1,
    precision: Precision1,
    reminds: !!next || remindsAlways(SensorType),
    next: next ?? proposed,
    repeats: Repeat > 0,
    repeat: Repeat || 1,
    repeatUnit: RepeatUnit || 'days',
  };
}

/** The category with what was entered; all else in it stays. */
export function categoryOfEdit(edit: CategoryEdit, before: LogbookCategory, unit: string): LogbookCategory {
  const parts = getCategoryType(edit.SensorType).CategoryComponents;
  const reminds = !!parts.ReminderSettings && edit.reminds;
  return {
    ...before,
    SensorType: edit.SensorType,
    SourceName: edit.name,
    Unit1: parts.MeasurementValues ? unit : before.Unit1,
    Precision1: edit.precision,
    NextReminder_ISO8601: reminds ? edit.next : null,
    extendedPara: {
      ...before.extendedPara,
      Comment: edit.comment,
      Color: edit.color,
      Repeat: edit.repeats ? (edit.repeat ?? 0) : 0,
      RepeatUnit: edit.repeatUnit,
    },
  };
}
