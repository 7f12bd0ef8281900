import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, required, schema } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { limitsOf, minutesOf, NumberRow, RowGroup, TimeRow, timeText, ToggleRow, within } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { EntryFrame } from '@app/widgets/entry-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { DosingTime } from '../dosing-pump-model';
import type { PumpLimits } from '../dosing-rules';

const NOON = 12 * 60;

/** A dose as people enter it. */
interface DosingTimeEdit {
  startTime: string;
  amount: number | null;
  reverse: boolean;
}

/** Adds a dose to a pump's list, or edits or deletes one. */
@Component({
  selector: 'app-dosing-time-modal',
  imports: [EntryFrame, IonIcon, NumberRow, RowGroup, TimeRow, ToggleRow, TranslatePipe],
  template: `
    <app-entry-frame
      typing
      texts="DOSAGE.VIEW_DOSING_PLAN.MODAL_ADD_EDIT"
      [isNew]="!entry()"
      [ready]="form().dirty() && form().valid() && !isTaken()"
      (done)="modals.close(edited())"
      (deleted)="modals.close('deleted')"
    >
      <div class="page">
        <app-row-group>
          <app-time-row label="DOSAGE.VIEW_DOSING_PLAN.MODAL_ADD_EDIT.DOSING_TIME" [field]="form.startTime" />
          <app-number-row
            label="DOSAGE.VIEW_DOSING_PLAN.MODAL_ADD_EDIT.DOSING_AMOUNT"
            [field]="form.amount"
            [unit]="{ text: 'DOSAGE.UNIT.ML', decimals: 1 }"
          />
          <app-toggle-row label="DOSAGE.REVERSE" [field]="form.reverse" />
        </app-row-group>
        @if (isTaken()) {
          <p role="alert" class="note warning">
            <ion-icon name="warning" aria-hidden="true" />
            {{ 'APP.ALERT_TIMES_OVERLAP.MESSAGE' | translate }}
          </p>
        }
      </div>
    </app-entry-frame>
  `,
  host: { class: 'sheet' },
})
export class DosingTimeModal {
  declare readonly result?: DosingTime | 'deleted';
  /** None for a new one. */
  readonly entry = input<DosingTime>();
  /** The pump's other doses. */
  readonly others = input<readonly DosingTime[]>([]);
  readonly limits = input<PumpLimits>(getValidationParas(undefined).dosingPump);

  protected readonly modals = inject(Modals);

  private readonly time = linkedSignal<DosingTimeEdit>(() => {
    const { start = NOON, rate } = this.entry() ?? {};
    return {
      startTime: timeText(start),
      amount: rate === undefined ? null : Math.abs(rate),
      reverse: rate !== undefined && rate < 0,
    };
  });
  protected readonly form = form(
    this.time,
    schema((row) => {
      required(row.startTime);
      within(row.amount, () => ({ ...limitsOf(this.limits(), 'ratePerDosingManu'), step: 0.1 }));
    }),
  );

  /** The pump would give only one of two doses at the same time. */
  protected readonly isTaken = computed(() => this.others().some(({ start }) => start === this.edited().start));

  protected edited(): DosingTime {
    const { startTime, amount, reverse } = this.time();
    return { start: minutesOf(startTime), rate: (reverse ? -1 : 1) * (amount ?? 0) };
  }
}
