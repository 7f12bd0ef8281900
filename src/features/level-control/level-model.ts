import type { Resource } from '@app/feature/bound-rows';

/** What a level control does. The numbers are the device's. */
export enum LEVELOPMODE {
  DISABLED,
  ATO,
  MINMAX,
  WATEREXCHANGE,
  LEAKAGE,
  WATEREXCHANGE_ATO,
  ATO_2SENSORS,
  RETURNPUMP,
}

/** How far a water change is. */
export const [WX_READY, WX_ISDRAINING, WX_ISFILLING] = [0, 1, 2];

/** A level control. Null stands for what the device hasn't told yet, or no longer tells. */
export interface LevelControlPara extends Resource {
  readonly description: string;
  readonly OpMode: LEVELOPMODE;
  /** As the device tells it; outside the modes that change water it means nothing. */
  readonly WaterExchangeState: number | null;
  readonly SwitchplugFillWaterState: boolean | null;
  readonly SwitchplugDrainWaterState: boolean | null;
  readonly IsAlarm: boolean | null;
  /** The alarm ends with its cause. */
  readonly AutoResetError: boolean;
  /** The longest time for which it fills or drains, as the time of an ISO 8601 text. */
  readonly maxDuration: string;

  /** Timers and level inputs are counted from 0. */
  readonly AWCTimer: number;
  readonly ATOTimer: number;
  /** Water is topped off at any time, and not only while the timer is on. */
  readonly atoActive: boolean;
  readonly LevelInput0: number;
  readonly LevelInput1: number;
  /** Whether these inputs are in the water. */
  readonly isWet0: boolean | null;
  readonly isWet1: boolean | null;
}

export const EMPTY_LEVEL_CONTROL: LevelControlPara = {
  resourceIndex: 0,
  description: '',
  OpMode: LEVELOPMODE.DISABLED,
  WaterExchangeState: null,
  SwitchplugFillWaterState: null,
  SwitchplugDrainWaterState: null,
  IsAlarm: null,
  AutoResetError: false,
  maxDuration: '',
  AWCTimer: 0,
  ATOTimer: 0,
  atoActive: false,
  LevelInput0: 0,
  LevelInput1: 0,
  isWet0: null,
  isWet1: null,
};

/** A level switch, as several controls may use it. */
export interface LevelInputPara extends Resource {
  /** Seconds for which it must stay as it is before that counts. */
  readonly ReactDuration: number | null;
  readonly InvertInput: boolean;
  readonly LevelSwitchStateDirect: boolean | null;
  readonly LevelSwitchStateDelayed: boolean | null;
}

export const EMPTY_LEVEL_INPUT: LevelInputPara = {
  resourceIndex: 0,
  ReactDuration: null,
  InvertInput: false,
  LevelSwitchStateDirect: null,
  LevelSwitchStateDelayed: null,
};

type Mode = Pick<LevelControlPara, 'OpMode'>;
const isOneOf =
  (...modes: readonly LEVELOPMODE[]) =>
  ({ OpMode }: Mode): boolean =>
    modes.includes(OpMode);

const { ATO, MINMAX, WATEREXCHANGE, WATEREXCHANGE_ATO, ATO_2SENSORS } = LEVELOPMODE;
export const changesWater = isOneOf(WATEREXCHANGE, WATEREXCHANGE_ATO);
export const topsOff = isOneOf(ATO, MINMAX, WATEREXCHANGE_ATO, ATO_2SENSORS);
export const hasSecondInput = isOneOf(MINMAX, WATEREXCHANGE, WATEREXCHANGE_ATO, ATO_2SENSORS);

export const modeText = (mode: LEVELOPMODE): string => `LEVEL_CONTROLS.OP_MODES.${LEVELOPMODE[mode]}`;

/** Whether a water change runs; null while nobody knows. */
export const isChangingWater = (control: LevelControlPara): boolean | null =>
  control.WaterExchangeState === null ? null : changesWater(control) && control.WaterExchangeState !== WX_READY;

/** The text of how far a water change is. */
export function waterChangeText(control: LevelControlPara): string {
  const { OpMode, SwitchplugFillWaterState: fills, SwitchplugDrainWaterState: drains } = control;
  if (!changesWater(control)) return '---';
  switch (control.WaterExchangeState) {
    case WX_ISDRAINING:
      return 'LEVEL_CONTROLS.AWC_STATES.DRAINOFFWATER';
    case WX_ISFILLING:
      return 'LEVEL_CONTROLS.AWC_STATES.FILLINWATER';
    case WX_READY:
      if (OpMode === WATEREXCHANGE_ATO && fills) return 'LEVEL_CONTROLS.FILL_DRAIN_STATES.FILL';
      if (OpMode === WATEREXCHANGE_ATO && drains) return 'LEVEL_CONTROLS.FILL_DRAIN_STATES.DRAIN';
      return 'LEVEL_CONTROLS.AWC_STATES.NOACTIVITY';
    default:
      return '---';
  }
}
