import type { Resource } from '@app/feature/bound-rows';
import { type CodeRow, namesFrom, whenChanging } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { GENERIC_DEFS } from '@core/model/codes/generic-defs';
import { knowsFeeders } from '@core/model/device-abilities';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import { bitsOfTimer, timerOf } from './starting-timer';

/** How long pumps and filters rest while the animals feed, and what begins that. */
export interface FeedpausePara extends Resource {
  /** Minutes. */
  readonly duration: number | null;
  readonly FilterOff: boolean;
  /** Counted from 0; -1 for none. */
  readonly TimerIndex: number;
  readonly FeederIndex: number;
  readonly description: string;
}

export const supportsNames = (device: QuarvDevice): boolean =>
  supports(device, 'feedpause', 'feedpauseDescriptionsMinFirmware');

const block = { at: 'feedpauseResourceInfo' } as const;

/** The filter, the timer and the feeder of a pause share a word. Only new firmware knows feeders. */
const mode = (hasFeeders: boolean): CodeRow<FeedpausePara> => ({
  ...block,
  code: 'FEEDPAUSE1_MODE',
  when: (device) => knowsFeeders(device) === hasFeeders,
  required: true,
  // A filter that rests for as long as the pumps did would lose its bacteria.
  meanwhile: whenChanging<FeedpausePara>(['FilterOff'], { FilterOff: false }),
  fields: hasFeeders ? ['FilterOff', 'TimerIndex', 'FeederIndex'] : ['FilterOff', 'TimerIndex'],
  read: ({ data = 0 }) => ({
    FilterOff: (data & DEVICE_DEFS.FEEDPAUSE_FILTER) > 0,
    TimerIndex: timerOf(data),
    ...(hasFeeders && {
      FeederIndex: data & DEVICE_DEFS.FEEDPAUSE_ACTIVATEDBYFEEDER ? (data & DEVICE_DEFS.FEEDPAUSE_FEEDERMASK) >> 4 : -1,
    }),
  }),
  write: ({ FilterOff, TimerIndex, FeederIndex }) =>
    (FilterOff ? DEVICE_DEFS.FEEDPAUSE_FILTER : 0) |
    bitsOfTimer(TimerIndex) |
    (FeederIndex < 0 ? 0 : DEVICE_DEFS.FEEDPAUSE_ACTIVATEDBYFEEDER | (FeederIndex << 4)),
});

export const FEEDPAUSES: Table<FeedpausePara> = {
  count: 'feedpauseCount',
  together: [['duration', 'FilterOff']],
  empty: { resourceIndex: 0, duration: null, FilterOff: false, TimerIndex: -1, FeederIndex: -1, description: '' },
  rows: [
    { ...block, code: 'FEEDPAUSE1_DURATION', overview: true, field: 'duration' },
    mode(true),
    mode(false),
    {
      code: 'DESCRIPTIONS_START',
      at: namesFrom(GENERIC_DEFS.CODE_GENERIC_DESCRIPTIONS_FEEDPAUSE_OFFSET),
      when: supportsNames,
      overview: true,
      field: 'description',
    },
  ],
};
