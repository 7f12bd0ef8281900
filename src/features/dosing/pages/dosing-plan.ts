import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { RunDaysRows } from '@app/feature/run-days-rows';
import {
  NumberRow,
  PlanRows,
  RowGroup,
  SelectRow,
  SettingsForm,
  TimeRow,
  timeText,
  WritePermissionRequired,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { DosageTabsProvider } from '../dosage-tabs.provider';
import { DOSINGPUMP_SWITCHMODE as MODE, type DosingTime } from '../dosing-pump-model';
import { DosingTimeModal } from '../pages';

/** When a pump doses, and how much. */
@Component({
  selector: 'app-dosing-plan',
  imports: [
    IonButton,
    NumberRow,
    PlanRows,
    RowGroup,
    RunDaysRows,
    SelectRow,
    SettingsForm,
    TimeRow,
    TranslatePipe,
    WritePermissionRequired,
  ],
  template: `
    <app-settings-form [known]="tabs.known()" [savable]="tabs.savable()" (save)="tabs.writePage()">
      <app-row-group>
        <app-select-row label="DOSAGE.SWITCHMODE.TITLE" [field]="form.SwitchMode" [choices]="modes()" />
        <app-number-row label="DOSAGE.VIEW_DOSING_PLAN.DOSAGES_PER_DAY" [field]="form.dosingsPerDay" />
        <app-number-row
          label="DOSAGE.VIEW_DOSING_PLAN.RATE_PER_DOSAGE"
          [field]="form.ratePerDosing"
          [unit]="{ text: 'DOSAGE.UNIT.ML', decimals: 1 }"
        />
        <app-time-row label="DOSAGE.VIEW_DOSING_PLAN.DOSE_ALWAYS" [field]="form.alwaysDoseAt" />
      </app-row-group>
      @if (pump().SwitchMode === MODE.MANUDOSING) {
        <div class="group-head">
          <h2>{{ 'DOSAGE.VIEW_DOSING_PLAN.GROUPS.DOSING_TIMES' | translate }}</h2>
          <ion-button
            fill="clear"
            writePermissionRequired
            [disabled]="!pump().dosingTimes.length"
            (click)="clearDosingTimes()"
          >
            {{ 'SHARED.BUTTONS.DELETE_ALL' | translate }}
          </ion-button>
        </div>
        <app-plan-rows
          emptyText="DOSAGE.VIEW_DOSING_PLAN.EMPTY"
          [columns]="columns"
          [rows]="rows()"
          [full]="pump().dosingTimes.length >= tabs.limits.dosingPumpTimesCount"
          (add)="editDosingTime()"
          (edit)="editDosingTime(pump().dosingTimes[$event])"
        />
      }
      <app-run-days-rows heading="DOSAGE.VIEW_DOSING_PLAN.GROUPS.DAYMODE" [form]="form" />
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class DosingPlan {
  protected readonly MODE = MODE;
  protected readonly tabs = inject(DosageTabsProvider);
  protected readonly form = this.tabs.plan;
  protected readonly pump = this.tabs.copy;
  private readonly modals = inject(Modals);
  private readonly translate = inject(TranslateService);
  private readonly times = inject(LocaleDateFormatPipe);
  private readonly numbers = inject(LocaleNumberPipe);

  /** At its fastest the motor needs pauses. */
  protected readonly modes = computed(() => [
    ...(this.tabs.offered.offAndContinuous
      ? [
          { value: MODE.OFF, text: 'DOSAGE.SWITCHMODE.OFF.TITLE' },
          {
            value: MODE.CONTINUOUS,
            text: 'DOSAGE.SWITCHMODE.CONTINUOUS.TITLE',
            disabled: this.pump().maxSpeed === 3,
          },
        ]
      : []),
    { value: MODE.AUTODOSING, text: 'DOSAGE.SWITCHMODE.AUTOMATIC.TITLE' },
    { value: MODE.MANUDOSING, text: 'DOSAGE.SWITCHMODE.INDIVIDUAL.TITLE' },
  ]);

  protected readonly columns = [
    'DOSAGE.VIEW_DOSING_PLAN.TABLE_DOSING_TIMES.START',
    'DOSAGE.VIEW_DOSING_PLAN.TABLE_DOSING_TIMES.RATE_PER_DOSING',
    'DOSAGE.REVERSE',
  ];
  protected readonly rows = computed(() =>
    this.pump().dosingTimes.map(({ start, rate }) => [
      this.times.transform(timeText(start), 'LT'),
      this.numbers.transform(Math.abs(rate)) + this.translate.instant('DOSAGE.UNIT.ML'),
      rate < 0 ? '✓' : '',
    ]),
  );

  /** Without an entry it adds one. */
  protected async editDosingTime(entry?: DosingTime): Promise<void> {
    const others = this.pump().dosingTimes.filter((time) => time !== entry);
    const changed = await this.modals.open(DosingTimeModal, { entry, others, limits: this.tabs.limits });
    if (changed) this.tabs.replaceTime(entry, changed === 'deleted' ? undefined : changed);
  }

  protected clearDosingTimes(): void {
    this.form.dosingTimes().controlValue.set([]);
  }
}
