import type { CodeDataPair } from '@core/link/code-data-pair';
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';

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
const isIndexedSPF = (value: number): boolean =>
  value <= DEFS.SPF_FLOWSENSORALARM || value === DEFS.SPF_KHWCONTROLUP || value === DEFS.SPF_KHWCONTROLDOWN;

/** What a socket follows, or an input of a logic function. */
export interface SwitchplugProps {
  /** What drives the channel: a switch function, or from `SENSORCOUNT` on the controller of a sensor. */
  selectedSwitchFunction: number;
  /** Which timer, level control … of the function; of a sensor what it controls, as a heater. */
  selectedSwitchSubFunction: number;
  Inverse: boolean;
  BlackoutDelay: number | null;
}

// The function word, from its highest bit: 5 bits for the function, 5 for the resource, 5 for the delay, 1 for the inversion.

export function convertSwitchplugPropsWordToStruct(word: number): SwitchplugProps {
  const [group, index] = [(word >> 11) & 31, (word >> 6) & 31];
  const isSensor = CONTROLLERS.includes(group);
  return {
    selectedSwitchFunction: isSensor ? SENSORCOUNT + index : group,
    selectedSwitchSubFunction: isSensor ? group : index,
    Inverse: (word & 1) !== 0,
    BlackoutDelay: (word >> 1) & 31,
  };
}

export function convertSwitchplugPropsStructToWord(props: SwitchplugProps): number {
  const { selectedSwitchFunction: value, selectedSwitchSubFunction: subFunction, Inverse, BlackoutDelay } = props;
  const isSensor = value >= SENSORCOUNT;
  const group = isSensor ? subFunction : value;
  const index = isSensor ? value - SENSORCOUNT : isIndexedSPF(value) ? subFunction : 0;
  return (group << 11) | (index << 6) | ((BlackoutDelay ?? 0) << 1) | (Inverse ? 1 : 0);
}

/** For the row of a code that holds such a word. */
export const functionWord = {
  fields: ['selectedSwitchFunction', 'selectedSwitchSubFunction', 'Inverse', 'BlackoutDelay'],
  read: ({ data = 0 }: CodeDataPair) => convertSwitchplugPropsWordToStruct(data),
  write: convertSwitchplugPropsStructToWord,
} as const;

/** What is saved of it. Which timer or level control says nothing without the function: both are saved together. */
export function withWholeFunction<R extends SwitchplugProps>(record: R, changes: Partial<R>): Partial<R> {
  if (!('selectedSwitchFunction' in changes || 'selectedSwitchSubFunction' in changes)) return changes;
  const { selectedSwitchFunction, selectedSwitchSubFunction } = record;
  return { selectedSwitchFunction, selectedSwitchSubFunction, ...changes };
}
