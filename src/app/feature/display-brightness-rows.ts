import { Component, input } from '@angular/core';
import type { Field } from '@angular/forms/signals';
import { RowGroup, SliderRow, TimeRow, type Unit } from '@app/forms';

/** How bright a display is by day and at night, and when it is night. */
@Component({
  selector: 'app-display-brightness-rows',
  imports: [RowGroup, SliderRow, TimeRow],
  template: `
    <app-row-group heading="SHARED.DISPLAY_BRIGHTNESS">
      <app-slider-row light label="SHARED.BY_DAY" [unit]="unit()" [field]="day()" />
      <app-slider-row light label="SHARED.AT_NIGHT" [unit]="unit()" [field]="night()" />
      <app-time-row label="SHARED.NIGHT_FROM" [field]="from()" />
      <app-time-row label="SHARED.NIGHT_TO" [field]="to()" />
    </app-row-group>
  `,
})
export class DisplayBrightnessRows {
  readonly day = input.required<Field<number | null>>();
  readonly night = input.required<Field<number | null>>();
  readonly from = input.required<Field<string>>();
  readonly to = input.required<Field<string>>();
  readonly unit = input<Unit | string>('%');
}
