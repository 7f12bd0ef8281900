import { Component, computed, inject, input } from '@angular/core';
import type { Field } from '@angular/forms/signals';
import { Alerts } from '@app/services/alerts';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { PickRow } from './pick-row';
import { WriteAccess } from './write-access';

/** How long something has run. The device counts on from what the user enters here, once that is saved. */
@Component({
  selector: 'app-hours-row',
  imports: [PickRow],
  template: `
    <app-pick-row
      label="SHARED.OHM"
      unit="SHARED.OHM_UNIT"
      [value]="text()"
      [disabled]="!access.granted() || state().disabled()"
      (pick)="setOHM()"
    />
  `,
})
export class HoursRow {
  readonly field = input.required<Field<number | null>>();
  readonly limits = input.required<{ readonly ohmMin: number; readonly ohmMax: number }>();
  protected readonly access = inject(WriteAccess);
  protected readonly state = computed(() => this.field()());
  private readonly numbers = inject(LocaleNumberPipe);
  protected readonly text = computed(() => this.numbers.transform(this.state().value(), 2) || '---');
  private readonly alerts = inject(Alerts);

  protected async setOHM(): Promise<void> {
    const { ohmMin: min, ohmMax: max } = this.limits();
    const hours = await this.alerts.askNumber({ text: 'SHARED.PROMPT_OHM.MESSAGE', value: 0, min, max });
    if (hours !== undefined) this.state().controlValue.set(hours);
  }
}
