import type { Resource } from '@app/feature/bound-rows';
import { namesFrom } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { GENERIC_DEFS } from '@core/model/codes/generic-defs';
import { supports } from '@core/model/limits/supports';
import { bitsOfTimer, timerOf } from './starting-timer';

/** An automatic feeder. It counts its food in a unit of its own; null stands for what isn't known. */
export interface FeederPara extends Resource {
  readonly description: string;
  readonly feederFillingLevel: number | null;
  readonly IsAlarm: boolean | null;
  readonly IsWarning: boolean | null;
  /** The light barrier sees no food. */
  readonly IsIRBarrierAlarm: boolean | null;
  readonly feederCapacity: number | null;
  readonly feederAlarmThreshold: number | null;
  /** The timer that makes it feed, counted from 0; -1 for none. */
  readonly TimerIndex: number;
}

const settings = { at: 'feederResourceInfo' } as const;
const state = { at: 'feederStatesResourceInfo', overview: true, live: true } as const;

export const FEEDERS: Table<FeederPara> = {
  count: 'feederResourceInfo',
  empty: {
    resourceIndex: 0,
    description: '',
    feederFillingLevel: null,
    IsAlarm: null,
    IsWarning: null,
    IsIRBarrierAlarm: null,
    feederCapacity: null,
    feederAlarmThreshold: null,
    TimerIndex: -1,
  },
  rows: [
    { ...state, live: { isSettable: true }, code: 'FEEDER1_FILLINGLEVEL', field: 'feederFillingLevel' },
    { ...state, code: 'FEEDER1_STATE', ...packed<FeederPara>({ IsAlarm: 0, IsWarning: 1, IsIRBarrierAlarm: 2 }) },
    {
      code: 'DESCRIPTIONS_START',
      at: namesFrom(GENERIC_DEFS.CODE_GENERIC_DESCRIPTIONS_FEEDER_OFFSET),
      when: (device) => supports(device, 'feeder', 'feederDescriptionsMinFirmware'),
      overview: true,
      field: 'description',
    },
    { ...settings, code: 'FEEDER1_CAPACITY', field: 'feederCapacity' },
    { ...settings, code: 'FEEDER1_ALARMTHRESHOLD', field: 'feederAlarmThreshold' },
    {
      ...settings,
      code: 'FEEDER1_PROPS',
      required: true,
      fields: ['TimerIndex'],
      read: ({ data = 0 }) => ({ TimerIndex: timerOf(data) }),
      write: ({ TimerIndex }) => bitsOfTimer(TimerIndex),
    },
  ],
};
