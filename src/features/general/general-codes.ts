import type { Resource } from '@app/feature/bound-rows';
import { type CodeRow, fieldsOf } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { hasWifiFirmware } from '@core/model/device-abilities';
import { isRezurede } from '@core/model/device-abilities';
import { Family, isLargeController, isLuminaire } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { luminaireModel } from '@core/model/luminaires';
import type { QuarvDevice } from '@core/model/quarv-device';

/** How the device works with others of its kind. Dosing pumps know no difference between alone and master. */
export type OperationMode = 'standalone' | 'master' | 'slave';

/** What the owner sets for the device as a whole. What it hasn't told, or lacks, is null. Times of day are ISO 8601 texts. */
export interface GeneralParas extends Resource {
  /** The device's clock: only the time of day in the one counts, and the day in the other. */
  readonly time: string | null;
  readonly date: string | null;
  /** 0: the device has none. */
  readonly securityPIN: number | null;
  /** Hours. */
  readonly timezone: number | null;
  /** 0: the clock is set by hand, 1: by radio, 2: from the network. */
  readonly autoTimesetSource: number | null;
  readonly mesMeszChange: boolean | null;
  /** Days over which the clock change is spread. */
  readonly changeTime: number | null;
  /** 0: never, 1: always, 2: between the two times. */
  readonly alarmBeepMode: number | null;
  readonly alarmBeepStartTime: string | null;
  readonly alarmBeepEndTime: string | null;
  /** Of the device's own display: German, English, French or Spanish. */
  readonly language: number | null;
  readonly keySound: boolean | null;
  readonly displayColorMode: number | null;
  /** Degrees. The list beside it holds 1 for the south, or for the west. */
  readonly locLatitude: number | null;
  readonly locLatitude_Dropdownlist: number | null;
  readonly locLongitude: number | null;
  readonly locLongitude_Dropdownlist: number | null;
  /** Percent. */
  readonly logoBrightness: number | null;
  readonly logoMode: number | null;
  readonly operationMode: OperationMode | null;
  readonly wirelessAddress: number | null;
  readonly wirelessChannel: number | null;
  /** Minutes by which a slave follows its master. */
  readonly timeOffset: number | null;
  readonly disableKeypad: boolean | null;
  readonly displayBrightness: number | null;
  readonly displayDarken: number | null;
  readonly displayDarkenStart: string | null;
  readonly displayDarkenEnd: string | null;
  readonly ambientLightBrightness: number | null;
  readonly ambientLightDarken: number | null;
  readonly ambientLightDarkenStart: string | null;
  readonly ambientLightDarkenEnd: string | null;
  readonly ambientLightMode: number | null;
  readonly ambientLightMedrixStatus: number | null;
  readonly ambientLightConstColor: string | null;
}

const hasInternetTime = (device: QuarvDevice) => supports(device, 'general', 'ntpMinFirmware');
const changesClock = (device: QuarvDevice) => isLargeController(device) || hasInternetTime(device);
const hasTimeSource = (device: QuarvDevice) =>
  isLargeController(device) || (hasInternetTime(device) && hasWifiFirmware(device));
const hasDisplay = (device: QuarvDevice) => !!luminaireModel(device)?.hasDisplayAndCapacitiveTouch;

const beeps = (device: QuarvDevice) => device.family !== Family.MedrixMini || isRezurede(device);

const MODES: readonly OperationMode[] = ['standalone', 'master', 'slave'];

/** In tenths of a degree, below 0 in the south and in the west. */
const coordinate = (
  code: 'LOC_LATITUDE' | 'LOC_LONGITUDE',
  size: 'locLatitude' | 'locLongitude',
): CodeRow<GeneralParas> => {
  const side = `${size}_Dropdownlist` as const;
  return {
    code,
    when: ({ family }) => family !== Family.MedrixMini,
    fields: [size, side],
    read: ({ data = 0 }) => ({ [size]: Math.abs(data) / 10, [side]: data < 0 ? 1 : 0 }),
    write: (record) => Math.trunc((record[size] ?? 0) * 10) * (record[side] ? -1 : 1),
  };
};

const ROWS: readonly CodeRow<GeneralParas>[] = [
  { code: 'PIN', field: 'securityPIN' },
  { code: 'ALARMBEEPMODE', when: beeps, field: 'alarmBeepMode' },
  { code: 'ALARMBEEPSTARTTIME', when: beeps, field: 'alarmBeepStartTime', as: 'time' },
  { code: 'ALARMBEEPENDTIME', when: beeps, field: 'alarmBeepEndTime', as: 'time' },
  coordinate('LOC_LATITUDE', 'locLatitude'),
  coordinate('LOC_LONGITUDE', 'locLongitude'),
  { code: 'CHANGETIME', when: changesClock, field: 'changeTime' },
  { code: 'MESMESZ_CHANGE', when: changesClock, field: 'mesMeszChange', as: 'flag' },
  // Before the time: a clock that has a source takes none.
  { code: 'AUTOTIMESETSOURCE', when: hasTimeSource, field: 'autoTimesetSource' },
  {
    code: 'USERINTERFACE',
    when: (device) => !isLuminaire(device),
    ...packed<GeneralParas>({ language: [0, 2], keySound: 2, displayColorMode: [3, 1] }, 'cleared'),
  },
  {
    code: 'USERINTERFACE',
    when: isLuminaire,
    fields: ['language'],
    read: ({ data }) => ({ language: data ? 1 : 0 }),
    write: ({ language }) => language ?? undefined,
  },
  { code: 'TIME', live: { isSettable: true, every: 10_000, silence: () => ({ time: '' }) }, field: 'time', as: 'time' },
  { code: 'DATE', live: { isSettable: true, every: 10_000, silence: () => ({ date: '' }) }, field: 'date', as: 'date' },
  { code: 'TIMEZONE', when: (device) => supports(device, 'general', 'timeZoneMinFirmware'), field: 'timezone' },
  {
    code: 'RGBLEDSETTINGS',
    fields: ['logoBrightness', 'logoMode'],
    read: ({ data = 0 }) => ({ logoBrightness: Math.trunc((data & 255) / 2.55 + 0.5), logoMode: data >> 8 }),
    write: ({ logoBrightness, logoMode }) => Math.trunc(2.55 * (logoBrightness ?? 0) + 0.5) | ((logoMode ?? 0) << 8),
  },
  {
    code: 'MASTERSLAVEMODE',
    fields: ['operationMode'],
    read: ({ data }) => ({ operationMode: data === 1 ? 'master' : 'slave' }),
    write: ({ operationMode }) => (operationMode === 'master' ? 1 : 0),
  },

  // Luminaires
  { code: 'AMBIENTLIGHT_DARKSTARTTIME', field: 'ambientLightDarkenStart', as: 'time' },
  { code: 'AMBIENTLIGHT_DARKENDTIME', field: 'ambientLightDarkenEnd', as: 'time' },
  {
    code: 'AMBIENTLIGHT_PROPERTIES',
    ...packed<GeneralParas>({ ambientLightMode: [0, 4], ambientLightMedrixStatus: [4, 2] }),
  },
  { code: 'AMBIENTLIGHT_CONSTCOLOR', field: 'ambientLightConstColor', as: 'color16' },
  { code: 'AMBIENTLIGHT_BRIGHT', field: 'ambientLightBrightness' },
  { code: 'AMBIENTLIGHT_DARK', field: 'ambientLightDarken' },
  { code: 'DISPLAY_DARKSTARTTIME', when: hasDisplay, field: 'displayDarkenStart', as: 'time' },
  { code: 'DISPLAY_DARKENDTIME', when: hasDisplay, field: 'displayDarkenEnd', as: 'time' },
  { code: 'DISPLAY_BRIGHT', when: hasDisplay, field: 'displayBrightness' },
  { code: 'DISPLAY_DARK', when: hasDisplay, field: 'displayDarken' },
  { code: 'ILLUMINATIONTIMEOFFSETMASTER', field: 'timeOffset' },
  { code: 'DISABLECAPTOUCH', when: hasDisplay, field: 'disableKeypad', as: 'flag' },
  {
    code: 'WIRELESS_MODE',
    fields: ['operationMode'],
    read: ({ data = 0 }) => ({ operationMode: MODES[data] ?? 'master' }),
    write: ({ operationMode }) => (operationMode ? MODES.indexOf(operationMode) : undefined),
  },
  {
    code: 'WIRELESS_ADDRESS_CHANNEL',
    when: isLuminaire,
    ...packed<GeneralParas>({ wirelessAddress: [0, 8], wirelessChannel: [8, 8] }),
  },
];

const UNKNOWN = Object.fromEntries(ROWS.flatMap<string>(fieldsOf).map((field) => [field, null]));

export const GENERAL: Table<GeneralParas> = { empty: { ...UNKNOWN, resourceIndex: 0 } as GeneralParas, rows: ROWS };
