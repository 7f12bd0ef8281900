import { Component, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { minutesOf, RowGroup, SegmentRow, timeText } from '@app/forms';
import { WheelsRow } from '@app/forms/wheels-row';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';

const TEXTS = 'ILLUMINATION.MODAL_SHIFT_TIME';

/** Asks by how many minutes a day moves: later, or earlier for a negative number. */
@Component({
  selector: 'app-illumination-shift-modal',
  imports: [ModalFrame, RowGroup, SegmentRow, TranslatePipe, WheelsRow],
  template: `
    <app-modal-frame
      action="ILLUMINATION.MODAL_SHIFT_TIME.SHIFT_NOW"
      [heading]="'ILLUMINATION.MODAL_SHIFT_TIME.TITLE' | translate"
      [ready]="minutes() !== 0"
      (done)="modals.close(minutes())"
    >
      <div class="page">
        <p>{{ 'ILLUMINATION.MODAL_SHIFT_TIME.DESCRIPTION' | translate }}</p>
        <app-row-group>
          <app-wheels-row label="ILLUMINATION.MODAL_SHIFT_TIME.TIME" format="HH:mm" [field]="form.time" />
        </app-row-group>
        <app-row-group>
          <app-segment-row
            label="ILLUMINATION.MODAL_SHIFT_TIME.DIRECTION.TITLE"
            [field]="form.direction"
            [choices]="directions"
          />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
  host: { class: 'sheet' },
})
export class IlluminationShiftModal {
  declare readonly result?: number;
  protected readonly modals = inject(Modals);
  private readonly shift = signal({ time: timeText(0), direction: 1 });
  protected readonly form = form(this.shift);
  protected readonly directions = [
    { value: 1, text: `${TEXTS}.DIRECTION.FORWARD` },
    { value: -1, text: `${TEXTS}.DIRECTION.BACKWARD` },
  ];

  protected minutes(): number {
    const { time, direction } = this.shift();
    return direction * minutesOf(time);
  }
}
