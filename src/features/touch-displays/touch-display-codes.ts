import type { CodeRow } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { DisplayWithRanges } from './display-with-ranges';
import { rangesTable } from './sensor-range';

/** A display on the controller's bus that people touch. */
export interface MedrixTouchPara extends DisplayWithRanges {
  readonly KeyBeep: boolean | null;
  readonly Alarmbeep: boolean | null;
  /** How many measurements it has stored. With 0 it deletes them. */
  readonly MeasDataCount: number | null;
  /** Seconds from one of them to the next. */
  readonly MeasInterval: number | null;
  /** In steps of the display. */
  readonly Bright: number | null;
  readonly Dark: number | null;
  /** Of the night, as ISO 8601 texts. */
  readonly StartTime: string | null;
  readonly EndTime: string | null;
  readonly Theme: number | null;
  /** 1 for a plain colour in place of the theme's picture. */
  readonly UseUniColorBG: number | null;
  readonly StandardBGColor: string | null;
  readonly UseCustomSettings: boolean | null;
  readonly MainFontColor: string | null;
  readonly UnderButtonFontColor: string | null;
  readonly InButtonFontColor: string | null;
  readonly ChartFontColor: string | null;
  readonly ChartGridColor: string | null;
  readonly ChartGraphColor: string | null;
  /** Of the part that shows what stands on the controller's own display. */
  readonly RemoteFGColor: string | null;
  readonly RemoteBGColor: string | null;
}

type Row = CodeRow<MedrixTouchPara>;

/** By the numbers that the display itself gives its codes. */
const at = (plus: number) => ({ code: 'MXB_SPECIALCODES_START', plus }) as const;

/** Of the display, not of the controller. */
const since =
  (firmware: number) =>
  (_: QuarvDevice, on?: MXBDeviceInfo): boolean =>
    (on?.Firmwareversion ?? 0) >= firmware;

/** It tells 64 for the brightest step too, but wants 63. */
export const BRIGHTEST = 63;
const brightness = (plus: number, field: 'Bright' | 'Dark'): Row => ({
  ...at(plus),
  fields: [field],
  read: ({ data = 0 }) => ({ [field]: Math.min(BRIGHTEST, data) }),
  write: ({ [field]: step }) => step ?? undefined,
});

/** As long as it has told nothing. */
const EMPTY: MedrixTouchPara = {
  resourceIndex: 0,
  KeyBeep: null,
  Alarmbeep: null,
  MeasDataCount: null,
  MeasInterval: null,
  Bright: null,
  Dark: null,
  StartTime: null,
  EndTime: null,
  Theme: null,
  UseUniColorBG: null,
  StandardBGColor: null,
  UseCustomSettings: null,
  MainFontColor: null,
  UnderButtonFontColor: null,
  InButtonFontColor: null,
  ChartFontColor: null,
  ChartGridColor: null,
  ChartGraphColor: null,
  RemoteFGColor: null,
  RemoteBGColor: null,
  SensorRanges: [],
};

export const touchDisplayTable = (on: MXBDeviceInfo): Table<MedrixTouchPara> => ({
  on,
  empty: EMPTY,
  rows: [
    brightness(21, 'Bright'),
    brightness(22, 'Dark'),
    { ...at(2003), field: 'MeasDataCount', live: { isSettable: true, every: 60_000 } },
    { ...at(10), field: 'Theme' },
    { ...at(20), field: 'KeyBeep', as: 'flag' },
    { ...at(23), field: 'StartTime', as: 'time' },
    { ...at(24), field: 'EndTime', as: 'time' },
    { ...at(40), field: 'UseCustomSettings', as: 'flag' },
    { ...at(30), field: 'MeasInterval' },
    { ...at(44), field: 'MainFontColor', as: 'color16' },
    { ...at(45), field: 'UnderButtonFontColor', as: 'color16' },
    { ...at(46), field: 'InButtonFontColor', as: 'color16' },
    { ...at(42), field: 'ChartFontColor', as: 'color16' },
    { ...at(41), field: 'ChartGridColor', as: 'color16' },
    { ...at(43), field: 'ChartGraphColor', as: 'color16' },
    { ...at(48), field: 'RemoteFGColor', as: 'color16' },
    { ...at(47), field: 'RemoteBGColor', as: 'color16' },
    { ...at(25), field: 'Alarmbeep', as: 'flag' },
    { ...at(52), field: 'UseUniColorBG', when: since(102) },
    { ...at(53), field: 'StandardBGColor', as: 'color16', when: since(102) },
  ],
});

export const touchRangesTable = (on: MXBDeviceInfo) =>
  rangesTable(100, { ...at(60), at: (sensor) => sensor, when: since(105) }, on);
