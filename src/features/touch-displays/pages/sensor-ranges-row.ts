/*
 * Shows a row that opens the range modal and passes its result on. The row stores nothing itself:
 * ranges come in from the tab, and an edited list goes out through edited. With no ranges it shows
 * nothing, and without write access the button is disabled.
 */
import { Component, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { RowGroup, WriteAccess } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { MedrixTouchSensorRangeModal } from '../pages';
import type { SensorRange } from '../sensor-range';

/** Leads to the ranges in which a display shows its curves, if it has any. */
@Component({
  selector: 'app-sensor-ranges-row',
  imports: [IonIcon, RowGroup, TranslatePipe],
  template: `
    @if (ranges().length) {
      <app-row-group heading="MEDRIX_TOUCH.VIEW_GENERAL.GROUPS.SENSOR_RANGE">
        <button
          type="button"
          class="row"
          aria-haspopup="dialog"
          [disabled]="!access.granted()"
          (click)="editSensorGraphRange()"
        >
          <span class="name">{{ 'MEDRIX_TOUCH.VIEW_GENERAL.SENSOR_RANGE' | translate }}</span>
          <ion-icon name="chevron-forward" aria-hidden="true" />
        </button>
      </app-row-group>
    }
  `,
})
export class SensorRangesRow {
  readonly ranges = input.required<readonly SensorRange[]>();
  /**
   * Carries the full list, unchanged ranges included; DisplaysWithRanges sorts those out when
   * writing.
   */
  readonly edited = output<readonly SensorRange[]>();

  private readonly modals = inject(Modals);
  protected readonly access = inject(WriteAccess);

  protected async editSensorGraphRange(): Promise<void> {
    const ranges = await this.modals.open(MedrixTouchSensorRangeModal, { data: this.ranges() });
    // Without a result, as when the modal is left without saving, the tab's copy stays as it is.
    if (ranges) this.edited.emit(ranges);
  }
}
