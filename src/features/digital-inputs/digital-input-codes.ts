import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';

/** A contact of the controller that starts something. */
export interface DigitalInput extends Resource {
  /** What it starts: a function in the lower half of the byte, and in the upper one which of them, counted from 0. */
  readonly PropsByte: number | null;
  /** It is active now. */
  readonly State: boolean | null;
}

export const DIGITAL_INPUTS: Table<DigitalInput> = {
  // The device reports a count of its own, which isn't that of its contacts.
  count: () => DEVICE_DEFS.DIGITALINPUTCOUNT,
  empty: { resourceIndex: 0, PropsByte: null, State: null },
  rows: [
    { at: 'digitalInputResourceInfo', code: 'DIGITALINPUT1_FUNCTION', field: 'PropsByte' },
    {
      code: 'DIGITALINPUTSSTATE',
      live: true,
      fields: ['State'],
      read: ({ data = 0 }, { resourceIndex }) => ({ State: ((data >> resourceIndex) & 1) === 1 }),
    },
  ],
};
