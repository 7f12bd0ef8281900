import { Component, input } from '@angular/core';
import type { FieldTree, SchemaPathTree } from '@angular/forms/signals';
import {
  below,
  limitsOf,
  NumberRow,
  RowGroup,
  SegmentRow,
  shownIf,
  WeekdaysRow,
  wholeNumber,
  within,
} from '@app/forms';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import { DAYMODE, type RunDays } from './run-days';

/** The days on which something runs, for its page. */
@Component({
  selector: 'app-run-days-rows',
  imports: [NumberRow, RowGroup, SegmentRow, WeekdaysRow],
  template: `
    <app-row-group [heading]="heading()">
      <app-segment-row [label]="heading()" [field]="form().dayMode" [choices]="dayModes" />
      <app-weekdays-row label="SHARED.SEGMENT_DAYMODE.WEEKDAYS" [field]="form().weekdays" />
      <app-number-row
        label="SHARED.SEGMENT_DAYMODE.INTERVAL_REPEAT"
        unit="SHARED.DAY.PLURAL"
        [field]="form().interval"
      />
      <app-number-row
        label="SHARED.SEGMENT_DAYMODE.INTERVAL_START"
        unit="SHARED.DAY.PLURAL_DATIVE"
        [field]="form().startIntervalOffset"
      />
    </app-row-group>
  `,
})
export class RunDaysRows {
  readonly heading = input.required<string>();
  readonly form = input.required<Pick<FieldTree<RunDays>, keyof RunDays>>();
  protected readonly dayModes = [
    { value: DAYMODE.DOW, text: 'SHARED.SEGMENT_DAYMODE.WEEKDAYS' },
    { value: DAYMODE.INTERVAL, text: 'SHARED.SEGMENT_DAYMODE.INTERVAL' },
  ];
}

type Limits = Pick<
  ValidationParas['timer'],
  'intervalRepeatMin' | 'intervalRepeatMax' | 'intervalStartMin' | 'intervalStartMax'
>;

/** Which of these rows are shown and valid. */
export function runDaysRules(row: SchemaPathTree<RunDays>, limits: Limits): void {
  const cycle = [row.interval, row.startIntervalOffset];
  within(row.interval, () => limitsOf(limits, 'intervalRepeat'));
  within(row.startIntervalOffset, () => limitsOf(limits, 'intervalStart'));
  // Later than that it has run already.
  below(row.startIntervalOffset, row.interval, 1);
  cycle.forEach(wholeNumber);
  shownIf(row, ({ dayMode }) => dayMode === DAYMODE.INTERVAL, cycle);
  shownIf(row, ({ dayMode }) => dayMode === DAYMODE.DOW, [row.weekdays]);
}
