import type { CodeRow } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import type { DisplayWithRanges } from './display-with-ranges';
import { rangesTable } from './sensor-range';

/** The display with keys that belongs to a controller. */
export interface QuarvControlPadPara extends DisplayWithRanges {
  readonly KeySoundEnabled: boolean | null;
  readonly AlarmSoundEnabled: boolean | null;
  readonly SelectedTheme: number | null;
  readonly UseBackgroundImage: boolean | null;
  readonly Serialnumber: number | null;
  /** Percent. */
  readonly Bright: number | null;
  readonly Dark: number | null;
  /** Of the night, as ISO 8601 texts. */
  readonly StartTime: string | null;
  readonly EndTime: string | null;
  /** Seconds after which the display goes on to its next element. */
  readonly ChangeTime: number | null;
  readonly MainFontColor: string | null;
  readonly ContainerBgColor: string | null;
  readonly DisabledOrInactiveColor: string | null;
  readonly ScreenBgTopColor: string | null;
  readonly ScreenBgBottomColor: string | null;
  readonly ChartGraphColor: string | null;
}

const props = packed<QuarvControlPadPara>({
  UseBackgroundImage: 11,
  SelectedTheme: [12, 2],
  KeySoundEnabled: 14,
  AlarmSoundEnabled: 15,
});

/** The device counts from 1 for dark to 128 for bright. */
const STEPS_PER_PERCENT = 1.27;
const toPercent = (step: number): number => Math.min(100, Math.max(0, Math.round((step - 1) / STEPS_PER_PERCENT)));

const brightness = (code: 'QCP_BRIGHT' | 'QCP_DARK', field: 'Bright' | 'Dark'): CodeRow<QuarvControlPadPara> => ({
  code,
  fields: [field],
  read: ({ data }) => ({ [field]: data === undefined ? null : toPercent(data) }),
  write: ({ [field]: percent }) => (percent === null ? undefined : 1 + Math.round(percent * STEPS_PER_PERCENT)),
});

export const CONTROL_PAD: Table<QuarvControlPadPara> = {
  empty: {
    resourceIndex: 0,
    KeySoundEnabled: null,
    AlarmSoundEnabled: null,
    SelectedTheme: null,
    UseBackgroundImage: null,
    Serialnumber: null,
    Bright: null,
    Dark: null,
    StartTime: null,
    EndTime: null,
    ChangeTime: null,
    MainFontColor: null,
    ContainerBgColor: null,
    DisabledOrInactiveColor: null,
    ScreenBgTopColor: null,
    ScreenBgBottomColor: null,
    ChartGraphColor: null,
    SensorRanges: [],
  },
  rows: [
    // Its highest bit makes the word negative when it is read.
    { code: 'QCP_PROPS', ...props, write: (pad, held) => props.write(pad, held) & 0xffff },
    { code: 'QCP_SERIALNUMBER_SETFLASHADDRESS', field: 'Serialnumber' },
    brightness('QCP_BRIGHT', 'Bright'),
    brightness('QCP_DARK', 'Dark'),
    { code: 'QCP_DARKSTARTTIME', field: 'StartTime', as: 'time' },
    { code: 'QCP_DARKENDTIME', field: 'EndTime', as: 'time' },
    { code: 'QCP_CHANGETIME', field: 'ChangeTime' },
    { code: 'QCP_THEME_TEXTCOLOR', field: 'MainFontColor', as: 'color32' },
    { code: 'QCP_THEME_CONTAINERBGCOLOR', field: 'ContainerBgColor', as: 'color32' },
    { code: 'QCP_THEME_DISABLEDORINACTIVECOLOR', field: 'DisabledOrInactiveColor', as: 'color32' },
    { code: 'QCP_THEME_SCREENBGTOPCOLOR', field: 'ScreenBgTopColor', as: 'color32' },
    { code: 'QCP_THEME_SCREENBGBOTTOMCOLOR', field: 'ScreenBgBottomColor', as: 'color32' },
    { code: 'QCP_THEME_CHARTRUNCOLOR', field: 'ChartGraphColor', as: 'color32' },
  ],
};

export const CONTROL_PAD_RANGES = rangesTable(255, { code: 'SENSORPARA1_CHARTRANGE', at: 'sensorResourceInfo' });
