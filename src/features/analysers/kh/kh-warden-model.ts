import {
  type AnalyserPara,
  type AnalyserValue,
  EMPTY_ANALYSER,
  goodRange,
  type Status,
  statusOf,
} from '../analyser-model';
import type { Driving } from '../driven-outputs';

/** How the result steers other things. The numbers are the device's, here and below. */
export enum KHW_CONTROLMODE {
  NONE,
  /** Pumps dose more or less by an amount. */
  ADDON,
  /** Or by a percentage. */
  ADAPTIVE,
  /** A pH controller regulates lower or higher. */
  REACTOR,
  KALKWASSER,
}

/** Outputs are these bits of the state, and what a hand drives. */
export const KHW_STATEMASK = { PUMP: 1, VALVE: 2 } as const;

/** Pump and valve rest two seconds after the last write. */
export const KHW_DRIVING: Driving = { code: 'KHW_ACTSTATE', every: 500, tellsRest: true };

export const KHW_STARTACTION = {
  MEASUREMENT: 1,
  VENTREAGENTTUBE: 2,
  FLUSHMEASCELL: 3,
  EMPTYMEASCELL: 4,
  TRANSFERCONTROLSETTINGSTODOSINGPUMPS: 100,
} as const;

/** What the analyser steers by one of its channels. */
export interface KhWardenControlChannel {
  /** A dosing pump, or in the last two modes a pH sensor; both counted from 0. */
  readonly Channel: number;
  /** The change at a deviation of 1 °dKH, in the unit of the mode, and how far it may go. */
  readonly Factor: number | null;
  readonly LimitUp: number | null;
  readonly LimitDown: number | null;
}

export const KHW_CONTROLCHANNELSCOUNT = 5;
export const NO_PUMP = 255;

/** The analyser of the carbonate hardness. */
export interface KhWardenPagePara extends AnalyserPara {
  pumpChannelReagent: number | null;
  pumpChannelWaste: number | null;
  /** mL. */
  probeVolume: number | null;
  /** Percent. */
  correctionFactor: number | null;
  alarmEnabled: boolean;
  alarmShutoffControl: boolean;

  /** °dKH, here and below. */
  nominalValue: number | null;
  alarmThresholdMin: number | null;
  alarmThresholdMax: number | null;
  actValue: number | null;
  actPhValue: number | null;
  /** What the electrode's converter delivered in both buffers. */
  ADC_PH4: number | null;
  ADC_PH7: number | null;

  controlMode: KHW_CONTROLMODE;
  controlChannels: readonly KhWardenControlChannel[];
  /** What the analyser changes now by each channel, as the device counts it: in the decimals of its own mode. */
  adjustments: readonly (number | null)[];
}

const CHANNEL: KhWardenControlChannel = { Channel: 0, Factor: 0, LimitUp: 0, LimitDown: 0 };
/** New ones each time: a form marks the objects that it edits, and tells them apart by that. */
export const newChannels = (): readonly KhWardenControlChannel[] =>
  Array.from({ length: KHW_CONTROLCHANNELSCOUNT }, () => ({ ...CHANNEL }));

export const EMPTY_KH_WARDEN: KhWardenPagePara = {
  ...EMPTY_ANALYSER,
  pumpChannelReagent: null,
  pumpChannelWaste: null,
  probeVolume: null,
  correctionFactor: null,
  alarmEnabled: false,
  alarmShutoffControl: false,
  nominalValue: null,
  alarmThresholdMin: null,
  alarmThresholdMax: null,
  actValue: null,
  actPhValue: null,
  ADC_PH4: null,
  ADC_PH7: null,
  controlMode: KHW_CONTROLMODE.NONE,
  controlChannels: [],
  adjustments: Array.from({ length: KHW_CONTROLCHANNELSCOUNT }, () => null),
};

const { ADDON, ADAPTIVE, REACTOR, KALKWASSER } = KHW_CONTROLMODE;

export const steersPumps = (mode: KHW_CONTROLMODE): boolean => mode === ADDON || mode === ADAPTIVE;
export const steersPh = (mode: KHW_CONTROLMODE): boolean => mode === REACTOR || mode === KALKWASSER;

/** Of the values of a channel. */
export function getDigitsCountAndUnitForControlMode(mode: KHW_CONTROLMODE) {
  if (steersPh(mode)) return { text: 'pH', decimals: 2 };
  return { text: mode === ADDON ? 'mL' : mode === ADAPTIVE ? '%' : '', decimals: 0 };
}

export const getStatusString = (analyser: KhWardenPagePara): Status | undefined =>
  statusOf(
    {
      states: [
        [128, 'LEAKAGE'],
        [32, 'RANGE'],
        [64, 'CALIBRATION'],
      ],
      errors: {
        2: 'ACTIONNOTALLOWED',
        3: 'NOTENOUGHREAGENT',
        4: 'DOSERNOTRESPONDING',
        5: 'DOSERNOTRESPONDING',
        6: 'TITRATIONTOOLONG',
      },
      actions: { 1: 'MEASURING', 2: 'VENTINGREAGENTTUBE', 3: 'FLUSHINGMEASCELL', 4: 'EMPTYMEASCELL' },
    },
    analyser,
  );

/** The same in every language. */
export const KH_UNIT = '°dKH';

/** What the gauge of board and page shows. */
export function khValue(analyser: KhWardenPagePara): AnalyserValue {
  const { actValue: value, alarmThresholdMin, alarmThresholdMax } = analyser;
  return {
    name: 'WARDEN.KH_WARDEN.CURRENT_VALUE',
    value,
    unit: KH_UNIT,
    decimals: 1,
    min: 0,
    max: 20,
    good: goodRange(alarmThresholdMin, alarmThresholdMax),
  };
}
