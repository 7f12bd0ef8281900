/*
 * Lets the user edit the two ends of each sensor's range in a copy and hands back the full list on
 * closing. The list from data is loaded once at the start, the form checks the ends against each
 * other, and fillIn replaces emptied ends both when the focus leaves a field and before saving.
 * Nothing is written to the device here.
 */
import { Component, inject, input, type OnInit } from '@angular/core';
import { applyEach, max, min, schema } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { NumberRow, RecordEditor, RowGroup } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';
import type { SensorRange } from '../sensor-range';

/** From where to where a display draws the curve of each sensor. Ends with all ranges, which the page then saves. */
@Component({
  selector: 'app-medrix-touch-sensor-range-modal',
  imports: [ModalFrame, NumberRow, RowGroup, TranslatePipe],
  template: `
    <app-modal-frame
      [heading]="'MEDRIX_TOUCH.VIEW_GENERAL.GROUPS.SENSOR_RANGE' | translate"
      [ready]="editor.savable()"
      (done)="save()"
    >
      <div class="page" (focusout)="fillIn()">
        @for (range of editor.copy().ranges; track range.resourceIndex; let i = $index) {
          @let row = form.ranges[i]!;
          <app-row-group [heading]="range.name">
            <app-number-row
              label="MEDRIX_TOUCH.MODAL_SENSOR_RANGE.MINIMUM"
              [unit]="range.unit"
              [field]="row.TouchMin"
            />
            <app-number-row
              label="MEDRIX_TOUCH.MODAL_SENSOR_RANGE.MAXIMUM"
              [unit]="range.unit"
              [field]="row.TouchMax"
            />
          </app-row-group>
        }
      </div>
    </app-modal-frame>
  `,
})
export class MedrixTouchSensorRangeModal implements OnInit {
  /**
   * Gives the type of what the modal ends with; declare creates no property at run time.
   */
  declare readonly result?: readonly SensorRange[];
  readonly data = input<readonly SensorRange[]>([]);

  private readonly modals = inject(Modals);
  protected readonly editor = new RecordEditor<{ ranges: SensorRange[] }>({ ranges: [] });
  /** A curve has some height: its ends are never the same. */
  protected readonly form = this.editor.formFor(
    schema<{ ranges: SensorRange[] }>(({ ranges }) =>
      applyEach(ranges, (range) => {
        min(range.TouchMin, 0);
        // With an upper end of 160 the lower may go up to 159. While the upper is empty, steps
        // takes its place: 254 of 255.
        max(range.TouchMin, ({ valueOf }) => (valueOf(range.TouchMax) ?? valueOf(range.steps)) - 1);
        // The counterpart: a lower end of 104 asks for at least 105 here, an empty one for at
        // least 1.
        min(range.TouchMax, ({ valueOf }) => (valueOf(range.TouchMin) ?? 0) + 1);
        max(range.TouchMax, ({ valueOf }) => valueOf(range.steps));
      }),
    ),
  );

  ngOnInit(): void {
    // A new array, as the given one is read-only and belongs to the caller.
    this.editor.load({ ranges: [...this.data()] });
  }

  /** An emptied end goes to the end of what the sensor can measure. */
  protected fillIn(): void {
    // Both lists have the same order, so the index finds the form row of a range.
    this.editor.copy().ranges.forEach(({ TouchMin, TouchMax, steps }, i) => {
      const row = this.form.ranges[i]!;
      if (TouchMin === null) row.TouchMin().controlValue.set(0);
      if (TouchMax === null) row.TouchMax().controlValue.set(steps);
    });
  }

  protected save(): void {
    // Done can be pressed while an end is still empty, so the gaps are filled before the check.
    this.fillIn();
    if (this.editor.savable()) void this.modals.close(this.editor.copy().ranges);
  }
}
