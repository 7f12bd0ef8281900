import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AppLanguage } from '@app/services/app-language';
import { Row } from './row';

const KEYS = ['_0_MONDAY', '_1_TUESDAY', '_2_WEDNESDAY', '_3_THURSDAY', '_4_FRIDAY', '_5_SATURDAY', '_6_SUNDAY'];

/** The days of the week on which something happens. The record holds their numbers in order, 0 for Monday. */
@Component({
  selector: 'app-weekdays-row',
  imports: [TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <div class="days" role="group" [attr.aria-label]="label() | translate">
        @for (day of days; track day.key) {
          <button
            type="button"
            role="checkbox"
            [attr.aria-checked]="state().value().includes($index)"
            [attr.aria-label]="day.key | translate"
            [disabled]="state().disabled()"
            (click)="turn($index)"
          >
            {{ day.name }}
          </button>
        }
      </div>
      @if (!state().value().length) {
        <p>{{ 'SHARED.NO_DAY' | translate }}</p>
      }
    }
  `,
  styles: `
    .days {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(2.4rem, 1fr));
      gap: 4px;
      padding: var(--app-gap);
    }
    button {
      min-height: var(--app-touch);
      border-radius: var(--app-radius-s);
      background: var(--app-inset);
      color: var(--app-soft);
      font: inherit;
      font-size: var(--app-text-m);
    }
    p {
      margin: 0 var(--app-gap) var(--app-gap);
      color: var(--app-soft);
      font-size: var(--app-text-m);
      text-align: center;
    }
    button[aria-checked='true'] {
      background: var(--app-accent);
      color: var(--app-on-accent);
      font-weight: 600;
    }
  `,
})
export class WeekdaysRow extends Row<readonly number[]> {
  private readonly names = new Intl.DateTimeFormat(inject(AppLanguage).namesLocale, {
    weekday: 'short',
    timeZone: 'UTC',
  });
  /** The first day of 2001 was a Monday. */
  protected readonly days = KEYS.map((key, day) => ({
    key: `SHARED.WEEKDAYS.${key}`,
    name: this.names.format(Date.UTC(2001, 0, 1 + day)),
  }));

  protected turn(day: number): void {
    const days = this.state().value();
    const others = days.filter((other) => other !== day);
    this.state().controlValue.set(days.length > others.length ? others : [...days, day].sort());
  }
}
