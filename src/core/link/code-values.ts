import { CodeParaType, type CodesParas } from '@core/model/codes/codes-paras';
import { RGBColor } from '@core/model/rgb-color';
import { type CodeDataPair, type CodeSelect, DEVICE_EPOCH } from './code-data-pair';
import { ScaleValue, UnscaleValue } from './scale-value';

/** How a code's value becomes the property of a record, and how the code is used. The first conversion counts. */
export enum CodeParaOption {
  None = 0,
  Boolean = 1,
  /** Minutes after midnight, as ISO 8601 text. */
  Time = 2,
  /** Days since 2000-01-01, as ISO 8601 text. */
  Date = 4,
  /** The next part of the property's text. */
  Concat = 8,
  /** Followed as a live value. */
  ActivityState = 16,
  /** A 16-bit colour. */
  Color = 32,
  /** Written and followed, never read. */
  NoEnquiry = 64,
  /** A colour of 32 bits with blue in the lowest byte. */
  Color32RGB = 128,
}

interface Conversion {
  read(value: number): unknown;
  /** Values come from records, whose types the bundle can't check. */
  write(value: never): number;
}

const CONVERSIONS: readonly [CodeParaOption, Conversion][] = [
  [CodeParaOption.Boolean, { read: Boolean, write: (value: unknown) => (value ? 1 : 0) }],
  [CodeParaOption.Color, { read: (word) => new RGBColor(word, 16), write: (colour: RGBColor) => colour.toWord16() }],
  [
    CodeParaOption.Color32RGB,
    { read: (word) => new RGBColor(word, 32, false), write: (colour: RGBColor) => colour.toWord32(false) },
  ],
  [CodeParaOption.Time, { read: timeText, write: minutesOf }],
  [CodeParaOption.Date, { read: dateText, write: daysOf }],
];

const conversionFor = (option: number) => CONVERSIONS.find(([flag]) => option & flag)?.[1];

/** What a record holds for an answer of the device. */
export function valueFromDevice(answer: CodeDataPair, { Type, Precision }: CodesParas, option: number): unknown {
  if (Type === CodeParaType.STRING) return answer.stringData;
  if (Type === CodeParaType.BYTESDATA) return answer.bytesData;
  const raw = Type === CodeParaType.INTEGER_UNSIGNED ? answer.dataUnsigned : answer.data;
  if (raw === undefined) return undefined;
  const value = UnscaleValue(raw, Precision);
  const conversion = conversionFor(option);
  return conversion ? conversion.read(value) : value;
}

/** The write that brings a record's value into the device. */
export function selectFor(value: unknown, { Code, Type, Precision }: CodesParas, option: number): CodeSelect {
  if (Type === CodeParaType.STRING) return { code: Code, stringData: value as string };
  if (Type === CodeParaType.BYTESDATA) return { code: Code, bytesData: value as number[] };
  const conversion = conversionFor(option);
  return { code: Code, data: ScaleValue(conversion ? conversion.write(value as never) : (value as number), Precision) };
}

/** Today at the time of day, in the phone's offset at midnight. */
function timeText(minutes: number): string {
  const midnight = new Date();
  midnight.setHours(0, 0, 0, 0);
  const offset = -midnight.getTimezoneOffset();
  const wallClock = new Date(midnight.getTime() + (offset + minutes) * 60000).toISOString().slice(0, 19);
  const twoDigits = (value: number) => String(Math.trunc(Math.abs(value))).padStart(2, '0');
  return `${wallClock}${offset < 0 ? '-' : '+'}${twoDigits(offset / 60)}:${twoDigits(offset % 60)}`;
}

function dateText(days: number): string {
  return new Date((DEVICE_EPOCH + days * 86400) * 1000).toISOString().replace('.000', '');
}

// Both read the text as it stands, in its own offset.

function minutesOf(text: string): number {
  const [, hours, minutes] = /T(\d\d):(\d\d)/.exec(text) ?? [];
  return Number(hours) * 60 + Number(minutes);
}

function daysOf(text: string): number {
  return (Date.parse(text.slice(0, 10)) / 1000 - DEVICE_EPOCH) / 86400;
}
