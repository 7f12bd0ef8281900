/*
 * Edits, for a light channel, which of four maintenances set it and to how many percent. CHANNELS
 * spreads two words over eight fields, two maintenances to a word; the editor reads and saves
 * through it and makes its rows as ChannelRow, whose form holds the limits.
 */
import { inject, Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import type { Resource } from '@app/feature/bound-rows';
import { DeviceRecordsEditor } from '@app/feature/device-record-editor';
import { DeviceResources, type Table } from '@app/feature/device-resources';
import type { CodeRow } from '@app/feature/code-row';
import { editableIf, limitsOf, RecordEditor, wholeNumber, within } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import type { Parameter } from '@core/model/codes/parameter';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { isLightUsed, lightByte, percentOf } from './light-byte';

/** What the four maintenances of an old luminaire do to one of its channels: it knows neither their times nor whether they run. */
export interface LirraKQMaintenancePagePara extends Resource {
  readonly used1: boolean;
  readonly used2: boolean;
  readonly used3: boolean;
  readonly used4: boolean;
  /** Percent. */
  readonly value1: number | null;
  readonly value2: number | null;
  readonly value3: number | null;
  readonly value4: number | null;
}

/**
 * With these literals the compiler can check a name such as used3; a plain number would not do.
 */
type One = 1 | 2 | 3 | 4;

/** Two of them share a word, the first one in its low byte. */
const word = (code: Parameter, low: One, high: One): CodeRow<LirraKQMaintenancePagePara> => ({
  code,
  at: 'illuminationResourceInfo',
  required: true,
  fields: [`used${low}`, `value${low}`, `used${high}`, `value${high}`],
  // 0x4bff gives 255 in the low byte, so the first is unused and shows 0, and 0x4b in the high
  // byte, so the second is used at 75 percent. Without data both read as used at 0 percent.
  read: ({ data = 0 }) => {
    const [first, second] = [data & 255, (data >> 8) & 255];
    return {
      [`used${low}`]: isLightUsed(first),
      [`value${low}`]: percentOf(first),
      [`used${high}`]: isLightUsed(second),
      [`value${high}`]: percentOf(second),
    };
  },
  // The word is written whole, so it takes all four fields: 40 and 75 percent give 0x4b28. An
  // unused one is written as 255, whatever its percent was, and reads back as 0.
  write: (channel) =>
    lightByte(channel[`used${low}`], channel[`value${low}`]) |
    (lightByte(channel[`used${high}`], channel[`value${high}`]) << 8),
});

export const CHANNELS: Table<LirraKQMaintenancePagePara> = {
  count: 'illuminationCount',
  empty: {
    resourceIndex: 0,
    used1: false,
    used2: false,
    used3: false,
    used4: false,
    value1: 0,
    value2: 0,
    value3: 0,
    value4: 0,
  },
  rows: [word('ILLUMINATION1_MAINTENANCE12', 1, 2), word('ILLUMINATION1_MAINTENANCE34', 3, 4)],
};

const NUMBERS: readonly One[] = [1, 2, 3, 4];

class ChannelRow extends RecordEditor<LirraKQMaintenancePagePara> {
  /**
   * Calls inject, so a row can only be made in an injection context.
   */
  private readonly limits = getValidationParas(inject(DEVICE)).illumination;

  readonly form = this.formFor(
    schema<LirraKQMaintenancePagePara>((row) => {
      for (const one of NUMBERS) {
        const percent = row[`value${one}`];
        within(percent, () => limitsOf(this.limits, 'brightness'));
        wholeNumber(percent);
        // The percent is locked while its maintenance leaves the channel alone.
        editableIf(row, (channel) => channel[`used${one}`], [percent]);
      }
    }),
  );
  /**
   * Has to stand below form, which it reads at once: fields are set in the order in which they are
   * written.
   */
  readonly maintenances = NUMBERS.map((number) => ({
    number,
    used: this.form[`used${number}`],
    percent: this.form[`value${number}`],
  }));
}

@Injectable()
export class LirraKQMaintenanceEditor extends DeviceRecordsEditor<LirraKQMaintenancePagePara, ChannelRow> {
  constructor() {
    super((device) => new DeviceResources(device, CHANNELS));
  }

  /**
   * Set only after the base constructor has returned, so that constructor can't call this one.
   */
  protected override newRow = () => new ChannelRow(CHANNELS.empty);
}
