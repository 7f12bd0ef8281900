import { scaleValue, unscaleValue } from '@core/link/scale-value';
import { DeviceTime } from '@core/model/device-time';
import type { LogbookMeasurementValue, LogbookSourceDetails } from '@core/model/logbook-records';
import { getCategoryType, LOGBOOK_SENSORTYPE_DEVICE_MIN } from './category-types';

// Records as the screens have them. They are never changed in place.

/** What the app adds to an entry. Fields that it doesn't know go back as they came. */
export interface LogbookEventExtendedPara {
  readonly Comment?: string;
  readonly Title?: string;
  /** One of the `LogbookNoteStates`. */
  readonly State?: number;
  readonly DurationInMinutes?: number;
}

/** An entry; its times and values are those of the screens until it is saved. */
export interface LogbookEvent extends LogbookMeasurementValue {
  /** Below 0 for one that the cloud doesn't have yet. */
  readonly ID: number;
  /** By the tank's clock. */
  readonly time_ISO8601: string;
  /** Null where there is none. */
  readonly floatValue1: number | null;
  readonly floatValue2: number | null;
  readonly floatValue3: number | null;
  readonly extendedPara: LogbookEventExtendedPara;
}

export type RepeatUnit = 'days' | 'weeks' | 'months' | 'years';

/** What the app adds to a category. */
export interface LogbookCategoryExtendedPara {
  readonly Comment?: string;
  readonly ValueCount?: number;
  readonly Color?: string;
  readonly Icon?: string;
  /** -1 for none. */
  readonly NextReminderTimestamp?: number;
  /** 0 for a single reminder. */
  readonly Repeat?: number;
  readonly RepeatUnit?: RepeatUnit;
  /** Which of the three values is shown. */
  readonly DefaultUnit?: number;
  /** Of a sensor: the decimal places with which each value is shown. */
  readonly PrecisionForView?: readonly number[];
}

/** What entries belong to, as the screens have it. */
export interface LogbookCategory extends LogbookSourceDetails {
  readonly extendedPara: LogbookCategoryExtendedPara;
  /** By the tank's clock; null for none. */
  readonly NextReminder_ISO8601: string | null;
}

/** An entry with what it belongs to, as lists and charts hand it over. */
export interface ListedEvent {
  readonly event: LogbookEvent;
  readonly category: LogbookCategory;
}

export const DEFAULT_COLOR = '#4286f4';

export const NEW_CATEGORY: LogbookCategory = {
  SourceID: -1,
  SensorType: 0,
  SensorIndex: 0,
  SourceName: '',
  Comment: '',
  Unit1: '',
  Unit2: '',
  Unit3: '',
  Precision1: 2,
  Precision2: 2,
  Precision3: 2,
  extendedPara: {
    Comment: '',
    ValueCount: 1,
    Color: DEFAULT_COLOR,
    Icon: '',
    NextReminderTimestamp: -1,
    Repeat: 0,
    RepeatUnit: 'days',
    DefaultUnit: 0,
  },
  NextReminder_ISO8601: null,
};

export const NEW_EVENT: LogbookEvent = {
  ID: -1,
  SourceID: -1,
  Details: 0,
  Timestamp: 0,
  Comment: '',
  time_ISO8601: '',
  floatValue1: null,
  floatValue2: null,
  floatValue3: null,
  extendedPara: { Comment: '', Title: '', State: 0, DurationInMinutes: 30 },
};

/** The examples of the guided tour have ids from here down, and never reach the cloud. */
export const FIRST_EXAMPLE = -90001;
export const isExample = (id: number): boolean => id <= FIRST_EXAMPLE;

/** The category is a sensor or a pump of the device. */
export const isOfDevice = ({ SensorType }: LogbookCategory): boolean => SensorType >= LOGBOOK_SENSORTYPE_DEVICE_MIN;

/** What other programs have stored as a later time is none. */
const YEAR_10000 = 253_402_300_800;

/** Which of its values are shown. */
const shownValue = ({ extendedPara: { DefaultUnit } }: LogbookCategory): 0 | 1 | 2 =>
  DefaultUnit === 1 || DefaultUnit === 2 ? DefaultUnit : 0;

const precisionsOf = ({ Precision1, Precision2, Precision3 }: LogbookCategory) =>
  [Precision1, Precision2, Precision3] as const;

export const getDisplayUnit = (category: LogbookCategory): string =>
  [category.Unit1, category.Unit2, category.Unit3][shownValue(category)]!;

export const getDisplayPrecision = (category: LogbookCategory): number =>
  category.extendedPara.PrecisionForView?.[shownValue(category)] || precisionsOf(category)[shownValue(category)];

export const getDisplayValue = ({ floatValue1, floatValue2, floatValue3 }: LogbookEvent, category: LogbookCategory) =>
  [floatValue1, floatValue2, floatValue3][shownValue(category)]!;

/** The column of stored values that is shown, and the number by which they are multiplied there. */
export const shownColumn = (category: LogbookCategory) =>
  [`Value${(shownValue(category) + 1) as 1 | 2 | 3}`, 10 ** precisionsOf(category)[shownValue(category)]] as const;

/** The entry as the screens have it. */
export function eventOf(value: LogbookMeasurementValue, category: LogbookCategory, utcOffset: number): LogbookEvent {
  const { Value1, Value2, Value3 } = value;
  const [floatValue1, floatValue2, floatValue3] = [Value1, Value2, Value3].map((stored, i) =>
    stored === undefined ? null : unscaleValue(stored, precisionsOf(category)[i]!),
  ) as [number | null, number | null, number | null];
  return {
    ...value,
    ID: value.ID!,
    time_ISO8601: DeviceTime.unixToIso8601(value.Timestamp, utcOffset),
    floatValue1,
    floatValue2,
    floatValue3,
    extendedPara: blobOf(value.Comment) ?? NEW_EVENT.extendedPara,
  };
}

/** The entry with what the cloud keeps of it brought up to date. */
export function storedEvent(event: LogbookEvent, category: LogbookCategory, utcOffset: number): LogbookEvent {
  const { floatValue1, floatValue2, floatValue3 } = event;
  const values = [floatValue1, floatValue2, floatValue3].map((shown, i) =>
    shown === null ? undefined : scaleValue(shown, precisionsOf(category)[i]!),
  );
  return {
    ...event,
    Timestamp: DeviceTime.iso8601ToUnix(event.time_ISO8601, utcOffset),
    Value1: values[0],
    Value2: values[1],
    Value3: values[2],
    Comment: withBlob(event.Comment, event.extendedPara),
  };
}

export function categoryOf(source: LogbookSourceDetails, utcOffset: number): LogbookCategory {
  const extendedPara: LogbookCategoryExtendedPara = blobOf(source.Comment) ?? NEW_CATEGORY.extendedPara;
  const { NextReminderTimestamp: next = -1 } = extendedPara;
  return {
    ...source,
    extendedPara,
    NextReminder_ISO8601: next >= 0 && next < YEAR_10000 ? DeviceTime.unixToIso8601(next, utcOffset) : null,
  };
}

export function storedCategory(category: LogbookCategory, utcOffset: number): LogbookCategory {
  const next = category.NextReminder_ISO8601;
  const NextReminderTimestamp = next ? DeviceTime.iso8601ToUnix(next, utcOffset) : -1;
  const extendedPara = { ...category.extendedPara, NextReminderTimestamp };
  return { ...category, extendedPara, Comment: withBlob(category.Comment, extendedPara) };
}

export const typeOf = ({ SensorType }: LogbookCategory) => getCategoryType(SensorType);

/** What the app keeps in the comment of a record. */
const blobOf = <T extends object>(comment?: string): T | undefined => membersOf(comment)['blob'] as T | undefined;

/** Other members of the comment stay as they are. */
const withBlob = (comment: string | undefined, blob: object): string => JSON.stringify({ ...membersOf(comment), blob });

function membersOf(comment = ''): Record<string, unknown> {
  try {
    return comment.startsWith('{') ? JSON.parse(comment) : {};
  } catch {
    return {};
  }
}
