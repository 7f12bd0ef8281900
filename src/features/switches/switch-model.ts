import type { SwitchplugProps } from '@app/feature/switch-function-word';
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';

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
  feedingShutOff: number[];
  /** What else the same word holds. */
  Reserved: number;
}

export const EMPTY_CHANNEL: SwitchchannelPara = {
  resourceIndex: 0,
  description: '',
  on: null,
  actualCurrent: null,
  operationHourMeter: null,
  selectedSwitchFunction: DEFS.SPF_NOTUSED,
  selectedSwitchSubFunction: 0,
  Inverse: false,
  BlackoutDelay: null,
  feedingShutOff: [],
  Reserved: 0,
};

type SwitchplugProps2 = Pick<SwitchchannelPara, 'feedingShutOff' | 'Reserved'>;

/** The second word has a bit for each feeder above 12 others. */
const FIRST_FEEDER_BIT = 12;

export function ConvertSwitchplugProps2WordToStruct(word: number): SwitchplugProps2 {
  return {
    feedingShutOff: [0, 1, 2, 3].filter((feeder) => (word >> (FIRST_FEEDER_BIT + feeder)) & 1),
    Reserved: word & 0xfff,
  };
}

export const ConvertSwitchplugProps2StructToWord = ({ feedingShutOff, Reserved }: SwitchplugProps2): number =>
  feedingShutOff.reduce((word, feeder) => word | (1 << (FIRST_FEEDER_BIT + feeder)), Reserved);
