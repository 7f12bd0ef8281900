import type { SwitchplugProps } from '@app/feature/switch-function-word';

/** One switch channel, which is a socket of a power bar. */
export interface SwitchchannelPara extends SwitchplugProps {
  resourceIndex: number;
  /** The user's own name for what is plugged in. */
  description: string;
  /** Null stands for what the device doesn't have or hasn't told. */
  on: boolean | null;
  /** Ampere. */
  actualCurrent: number | null;
  operationHourMeter: number | null;

  /** The feeders whose feeding switches the channel off. */
  feedingShutOff: readonly number[];
}

/** No function has this number. */
const UNKNOWN = -1;

export const EMPTY_CHANNEL: SwitchchannelPara = {
  resourceIndex: 0,
  description: '',
  on: null,
  actualCurrent: null,
  operationHourMeter: null,
  selectedSwitchFunction: UNKNOWN,
  selectedSwitchSubFunction: 0,
  Inverse: false,
  BlackoutDelay: null,
  feedingShutOff: [],
};
