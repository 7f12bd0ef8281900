import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';

/** One of the places that a controller has for reminders. */
export interface ReminderPara extends Resource {
  readonly text: string;
  /** Comes again after so many days from its confirmation. */
  readonly repeat: boolean;
  readonly days: number | null;
  /** Days since 2000-01-01 in the device's calendar; null while the place is free. */
  readonly nextDate: number | null;
  /** Live. */
  readonly isDue: boolean;
}

/** Newer firmware tells which reminders are due. */
export const tellsDue = (device: QuarvDevice): boolean => supports(device, 'reminder', 'stateMinFirmware');

/** In place of a date. */
const INACTIVE = 65535;
const block = { at: 'reminderResourceInfo' } as const;

export const REMINDERS: Table<ReminderPara> = {
  count: 'reminderCount',
  empty: { resourceIndex: 0, text: '', repeat: false, days: null, nextDate: null, isDue: false },
  rows: [
    { ...block, code: 'MEM1_TEXT01', field: 'text' },
    { ...block, code: 'MEM1_REPEAT', field: 'repeat', as: 'flag' },
    { ...block, code: 'MEM1_DAYS', field: 'days' },
    // The last one: a reminder begins once the device has all of it.
    {
      ...block,
      code: 'MEM1_NEXTMEM',
      required: true,
      fields: ['nextDate'],
      read: ({ data = INACTIVE }) => ({ nextDate: data === INACTIVE ? null : data }),
      write: ({ nextDate }) => nextDate ?? INACTIVE,
    },
    {
      code: 'REMINDERMASK',
      when: tellsDue,
      live: true,
      fields: ['isDue'],
      read: ({ data = 0 }, { resourceIndex }) => ({ isDue: ((data >>> resourceIndex) & 1) === 1 }),
    },
    {
      code: 'DATE',
      when: (device) => !tellsDue(device),
      live: { every: 10_000 },
      fields: ['isDue'],
      read: ({ data = 0 }, { nextDate }) => ({ isDue: nextDate !== null && nextDate <= data }),
    },
  ],
};
