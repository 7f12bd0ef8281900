import { Component, computed, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { RunDaysRows } from '@app/feature/run-days-rows';
import { PlanRows, SettingsForm, timeText } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { TimerTimeModal } from '../pages';
import { AMOUNTS } from '../timer-amounts';
import { TIMER_SWITCHMODE as MODE, type TimerTime } from '../timer-model';
import { TimerTabsProvider } from '../timer-tabs.provider';
import { endOf, entriesOf, isFull, type PlanEntry } from '../timer-times';

const COLUMNS = 'TIMERS.VIEW_TIMER_PLAN.TABLE_TIMER_TIMES';

/** The times and days at which a timer runs. */
@Component({
  selector: 'app-timer-plan',
  imports: [PlanRows, RunDaysRows, SettingsForm],
  template: `
    <app-settings-form [known]="tabs.known()" [savable]="tabs.savable()" (save)="tabs.writePage()">
      @if (timer().switchMode !== MODE.AUTODOSING) {
        <app-plan-rows
          emptyText="TIMERS.VIEW_TIMER_PLAN.EMPTY"
          [columns]="columns()"
          [rows]="rows()"
          [full]="full()"
          (add)="editTimerTime([])"
          (edit)="editTimerTime(entries()[$event]!)"
        />
      }
      <app-run-days-rows heading="TIMERS.VIEW_TIMER_PLAN.GROUPS.DAYS" [form]="form" />
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class TimerPlan {
  protected readonly MODE = MODE;
  protected readonly tabs = inject(TimerTabsProvider);
  protected readonly form = this.tabs.plan;
  protected readonly timer = this.tabs.copy;
  private readonly modals = inject(Modals);
  private readonly translate = inject(TranslateService);
  private readonly times = inject(LocaleDateFormatPipe);
  private readonly numbers = inject(LocaleNumberPipe);

  protected readonly entries = computed(() => entriesOf(this.timer()));
  protected readonly full = computed(() => isFull(this.timer()));

  protected readonly columns = computed(() => {
    const { switchMode } = this.timer();
    if (switchMode === MODE.CYCLIC) return [`${COLUMNS}.INDEX`, `${COLUMNS}.START_AFTER`, `${COLUMNS}.END_AFTER`];
    const end = endOf(switchMode);
    if (end === 'nothing') return [`${COLUMNS}.STARTTIME`];
    return [`${COLUMNS}.STARTTIME`, end === 'time' ? `${COLUMNS}.ENDTIME` : AMOUNTS[end].column];
  });
  protected readonly rows = computed(() =>
    this.entries().map((entry, i) =>
      this.timer().switchMode === MODE.CYCLIC
        ? [`${i + 1}`, ...entry.map((wait) => this.wait(wait))]
        : this.cells(entry[0]!),
    ),
  );

  /** Also adds an entry, for an empty one. */
  protected async editTimerTime(entry: PlanEntry): Promise<void> {
    const { switchMode } = this.timer();
    const changed = await this.modals.open(TimerTimeModal, { entry, switchMode, limits: this.tabs.limits });
    if (changed) this.tabs.replaceEntry(entry, changed);
  }

  private cells({ Start, End_Duration }: TimerTime): string[] {
    const end = endOf(this.timer().switchMode);
    if (end === 'nothing') return [this.time(Start)];
    return [this.time(Start), end === 'time' ? this.time(End_Duration) : this.amount(End_Duration, AMOUNTS[end].unit)];
  }

  private wait({ Start: least, End_Duration: most }: TimerTime): string {
    const range = [...new Set([least, most])].map((seconds) => this.numbers.transform(seconds, '2.0-0'));
    return `${range.join(' – ')} ${this.translate.instant(AMOUNTS.duration.unit)}`;
  }

  private time(minutes: number): string {
    return this.times.transform(timeText(minutes), 'LT');
  }

  private amount(value: number, unit: string): string {
    return `${this.numbers.transform(value)} ${unit && this.translate.instant(unit)}`.trim();
  }
}
