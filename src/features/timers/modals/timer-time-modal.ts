import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { type FieldTree, form, required, schema } from '@angular/forms/signals';
import { limitsOf, minutesOf, NumberRow, RowGroup, shownIf, TimeRow, timeText, wholeNumber, within } from '@app/forms';
import { WheelsRow } from '@app/forms/wheels-row';
import { Modals } from '@app/navigation/modals';
import { EntryFrame } from '@app/widgets/entry-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { AMOUNTS, type TimerLimits } from '../timer-amounts';
import { TIMER_SWITCHMODE } from '../timer-model';
import { endOf, type PlanEntry } from '../timer-times';

const COLUMNS = 'TIMERS.VIEW_TIMER_PLAN.TABLE_TIMER_TIMES';
const NOON = 12 * 60;

/** An entry of the plan, with all that one of any mode can hold. */
interface TimerTimeEdit {
  startTime: string;
  endTime: string;
  amount: number | null;
  onMinWaitTime: number | null;
  onMaxWaitTime: number | null;
  offMinWaitTime: number | null;
  offMaxWaitTime: number | null;
}

/** Adds an entry to a timer's plan, or edits or deletes one. Ends with what takes its place: nothing for a deleted one. */
@Component({
  selector: 'app-timer-time-modal',
  imports: [EntryFrame, NumberRow, RowGroup, TimeRow, WheelsRow],
  template: `
    <app-entry-frame
      typing
      texts="TIMERS.VIEW_TIMER_PLAN.MODAL_ADD_EDIT"
      [variant]="isCyclic() ? '_CYCLIC' : ''"
      [isNew]="isNew()"
      [ready]="form().valid() && (form().dirty() || isComplete())"
      (done)="modals.close(edited())"
      (deleted)="modals.close([])"
    >
      <div class="page">
        @if (isCyclic()) {
          @for (wait of waits; track wait.heading) {
            <app-row-group [heading]="wait.heading">
              <app-number-row
                label="TIMERS.VIEW_TIMER_PLAN.MODAL_ADD_EDIT.MIN_WAIT"
                unit="TIMERS.VIEW_TIMER_PLAN.DURATION_UNIT"
                [field]="form[wait.min]"
                (focusout)="couple(form[wait.min], form[wait.max], 1)"
              />
              <app-number-row
                label="TIMERS.VIEW_TIMER_PLAN.MODAL_ADD_EDIT.MAX_WAIT"
                unit="TIMERS.VIEW_TIMER_PLAN.DURATION_UNIT"
                [field]="form[wait.max]"
                (focusout)="couple(form[wait.max], form[wait.min], -1)"
              />
            </app-row-group>
          }
        } @else {
          <app-row-group>
            @if (amount(); as amount) {
              <app-time-row label="TIMERS.VIEW_TIMER_PLAN.MODAL_ADD_EDIT.STARTTIME" [field]="form.startTime" />
              <app-number-row [label]="amount.label" [unit]="amount.unit" [field]="form.amount" />
            } @else {
              <app-wheels-row label="TIMERS.VIEW_TIMER_PLAN.MODAL_ADD_EDIT.STARTTIME" [field]="form.startTime" />
              <app-wheels-row label="TIMERS.VIEW_TIMER_PLAN.MODAL_ADD_EDIT.ENDTIME" [field]="form.endTime" />
            }
          </app-row-group>
        }
      </div>
    </app-entry-frame>
  `,
  host: { class: 'sheet' },
})
export class TimerTimeModal {
  declare readonly result?: PlanEntry;
  /** Empty for a new one. */
  readonly entry = input<PlanEntry>([]);
  readonly switchMode = input(TIMER_SWITCHMODE.NORMAL);
  readonly limits = input<TimerLimits>(getValidationParas(undefined).timer);

  protected readonly modals = inject(Modals);

  protected readonly waits = [
    { heading: `${COLUMNS}.START_AFTER`, min: 'onMinWaitTime', max: 'onMaxWaitTime' },
    { heading: `${COLUMNS}.END_AFTER`, min: 'offMinWaitTime', max: 'offMaxWaitTime' },
  ] as const;
  protected readonly isNew = computed(() => !this.entry().length);
  protected readonly isCyclic = computed(() => this.switchMode() === TIMER_SWITCHMODE.CYCLIC);
  private readonly end = computed(() => endOf(this.switchMode()));
  protected readonly amount = computed(() => {
    const end = this.end();
    return end === 'time' || end === 'nothing' ? undefined : AMOUNTS[end];
  });

  /** A new one may be taken as it is proposed, but for one that would end as it begins. */
  protected readonly isComplete = computed(() => this.isNew() && this.end() !== 'time');

  private readonly time = linkedSignal<TimerTimeEdit>(() => {
    const [first, second] = this.entry();
    return {
      startTime: timeText(first?.Start ?? NOON),
      endTime: timeText(first?.End_Duration ?? NOON),
      amount: first?.End_Duration ?? null,
      onMinWaitTime: first?.Start ?? null,
      onMaxWaitTime: first?.End_Duration ?? null,
      offMinWaitTime: second?.Start ?? null,
      offMaxWaitTime: second?.End_Duration ?? null,
    };
  });

  protected readonly form = form(
    this.time,
    schema((row) => {
      const waits = this.waits.flatMap(({ min, max }) => [row[min], row[max]]);
      required(row.startTime);
      required(row.endTime);
      within(row.amount, () => this.amount()?.limits(this.limits()) ?? { min: 0, max: 0 });
      for (const wait of waits) within(wait, () => limitsOf(this.limits(), 'waitTime'));
      for (const number of [row.amount, ...waits]) wholeNumber(number);
      shownIf(row, () => !this.isCyclic(), [row.startTime]);
      shownIf(row, () => this.end() === 'time', [row.endTime]);
      shownIf(row, () => this.amount() !== undefined, [row.amount]);
      shownIf(row, () => this.isCyclic(), waits);
    }),
  );

  /**
   * A shortest wait (1) takes a longest one along that is below it, a longest one (-1) a shortest one above it. Only when its
   * field is left: the first digit of a number says nothing yet.
   */
  protected couple(left: FieldTree<number | null>, other: FieldTree<number | null>, side: 1 | -1): void {
    const [value, limit] = [left().value(), other().value()];
    if (value !== null && left().valid() && limit && (limit - value) * side < 0) other().controlValue.set(value);
  }

  protected edited(): PlanEntry {
    const { startTime, endTime, amount, ...waits } = this.time();
    if (this.isCyclic())
      return this.waits.map(({ min, max }) => ({ Start: waits[min] ?? 0, End_Duration: waits[max] ?? 0 }));
    const end = this.end() === 'time' ? minutesOf(endTime) : (amount ?? 0);
    return [{ Start: minutesOf(startTime), End_Duration: end }];
  }
}
