import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';

/** One switch channel, which is a socket of a power bar. */
export interface SwitchchannelPara {
  resourceIndex: number;
  /** The user's own name for what is plugged in. */
  description: string;
  /** Null stands for what the device doesn't have or hasn't told. */
  on: boolean | null;
  /** Ampere. */
  actualCurrent: number | null;
  operationHourMeter: number | null;

  /** What drives the channel: a switch function, or from `SENSORCOUNT` on the controller of a sensor. */
  selectedSwitchFunction: number;
  /** Which timer, level control … of the function; of a sensor what it controls, as a heater. */
  selectedSwitchSubFunction: number;
  Inverse: boolean;
  BlackoutDelay: number | null;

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

/** Lists of functions number the sensors from here on. */
export const SENSORCOUNT = 32;

/** What controls a sensor's value: the device takes it for a function of its own. */
const CONTROLLERS: readonly number[] = [
  DEFS.SPF_SENSORCONTROLDOWN,
  DEFS.SPF_SENSORCONTROLUP,
  DEFS.SPF_SENSORCONTROLUP2,
  DEFS.SPF_SENSORCONTROLALARM,
  DEFS.SPF_PTC,
];

/** The function is that of one out of several timers, level controls … */
const IsIndexedSPF = (value: number): boolean =>
  value <= DEFS.SPF_FLOWSENSORALARM || value === DEFS.SPF_KHWCONTROLUP || value === DEFS.SPF_KHWCONTROLDOWN;

type SwitchplugProps = Pick<
  SwitchchannelPara,
  'selectedSwitchFunction' | 'selectedSwitchSubFunction' | 'Inverse' | 'BlackoutDelay'
>;

// The function word, from its highest bit: 5 bits for the function, 5 for the resource, 5 for the delay, 1 for the inversion.

export function ConvertSwitchplugPropsWordToStruct(word: number): SwitchplugProps {
  const [group, index] = [(word >> 11) & 31, (word >> 6) & 31];
  const isSensor = CONTROLLERS.includes(group);
  return {
    selectedSwitchFunction: isSensor ? SENSORCOUNT + index : group,
    selectedSwitchSubFunction: isSensor ? group : index,
    Inverse: (word & 1) !== 0,
    BlackoutDelay: (word >> 1) & 31,
  };
}

export function ConvertSwitchplugPropsStructToWord(props: SwitchplugProps): number {
  const { selectedSwitchFunction: value, selectedSwitchSubFunction: subFunction, Inverse, BlackoutDelay } = props;
  const isSensor = value >= SENSORCOUNT;
  const group = isSensor ? subFunction : value;
  const index = isSensor ? value - SENSORCOUNT : IsIndexedSPF(value) ? subFunction : 0;
  return (group << 11) | (index << 6) | ((BlackoutDelay ?? 0) << 1) | (Inverse ? 1 : 0);
}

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
