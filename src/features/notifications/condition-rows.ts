import { Component, computed, effect, input, output } from '@angular/core';
import type { Field } from '@angular/forms/signals';
import { type Choice, minutesOf, RowGroup, SelectRow, TimeRow, timeText } from '@app/forms';
import { EMAILCONDISOURCE as SOURCE, EMAILCONDITRIGGER as TRIGGER } from './email-model';

// An SMS module gives these the same numbers as a controller.
const cycle = (value: number, text: string): Choice<number> => ({
  value,
  text: `EMAIL_NOTIFICATION.CONDITION_CYCLES.${text}`,
});
const ANY_TIME = [cycle(TRIGGER.CYCLIC, 'CYCLIC'), cycle(TRIGGER.SPECIALTIME, 'CERTAIN_TIME')];
const AT_EVENTS = [...ANY_TIME, cycle(TRIGGER.NEW, 'JUST_NEW'), cycle(TRIGGER.GONE, 'JUST_OVER')];

/** Minutes that people begin with. */
const FIRST_INTERVAL = 720;

/** Why a notification is sent, and when. What belongs to the reason stands in it. */
@Component({
  selector: 'app-condition-rows',
  imports: [RowGroup, SelectRow, TimeRow],
  template: `
    <app-row-group heading="EMAIL_NOTIFICATION.MAILING_CONDITION">
      <app-select-row
        label="EMAIL_NOTIFICATION.CONDITION"
        [field]="source()"
        [choices]="sources()"
        (ionChange)="conditionChanged()"
      />
      <ng-content />
      <app-select-row label="EMAIL_NOTIFICATION.CONDITION_CYCLE" [field]="trigger()" [choices]="triggers()" />
      @switch (timed()) {
        @case (TRIGGER.CYCLIC) {
          <app-time-row label="EMAIL_NOTIFICATION.SEND_INTERVAL" format="HH:mm" [field]="time()" />
        }
        @case (TRIGGER.SPECIALTIME) {
          <app-time-row label="EMAIL_NOTIFICATION.SEND_TIME" [field]="time()" />
        }
      }
    </app-row-group>
  `,
})
export class ConditionRows {
  readonly source = input.required<Field<number>>();
  readonly sources = input.required<readonly Choice<number>[]>();
  /** Hidden for a reason that needs none. */
  readonly trigger = input.required<Field<number>>();
  /** An interval or a time of day: the device keeps the same minutes for both. */
  readonly time = input.required<Field<string>>();
  readonly changed = output();

  protected readonly TRIGGER = TRIGGER;
  protected readonly triggers = computed(() => (this.source()().value() === SOURCE.ALWAYS ? ANY_TIME : AT_EVENTS));
  protected readonly timed = computed(() => {
    const trigger = this.trigger()();
    return trigger.hidden() ? undefined : trigger.value();
  });

  constructor() {
    // The device keeps 0 minutes for what doesn't repeat.
    effect(() => {
      const time = this.time()();
      if (this.timed() === TRIGGER.CYCLIC && !time.hidden() && !minutesOf(time.value()))
        time.controlValue.set(timeText(FIRST_INTERVAL));
    });
  }

  /** What another reason has for its time may not fit this one. */
  protected conditionChanged(): void {
    this.trigger()().controlValue.set(TRIGGER.CYCLIC);
    this.changed.emit();
  }
}
