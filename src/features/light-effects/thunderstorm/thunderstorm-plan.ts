/*
 * Shows the planned storms as text rows computed from the provider's working copy, and hands every
 * add or edit back to `editTime`, which changes that copy; the rows then follow by themselves. The
 * weekdays are bound straight to the `plan` form. Saving either goes through `writePage()`.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { PlanRows, RowGroup, SettingsForm, timeText, WeekdaysRow } from '@app/forms';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { UNITS } from '../units';
import { THUNDERSTORM_PLAN } from './thunderstorm-codes';
import { ThunderstormTabsProvider } from './thunderstorm-tabs.provider';

const MODAL = 'THUNDERSTORM.VIEW_THUNDERSTORM_PLAN.MODAL_ADD_EDIT';

/** The planned thunderstorms, and the days on which they come. */
@Component({
  selector: 'app-thunderstorm-plan',
  imports: [PlanRows, RowGroup, SettingsForm, TranslatePipe, WeekdaysRow],
  template: `
    <app-settings-form [known]="tabs.known()" [savable]="tabs.savable()" (save)="tabs.writePage()">
      @if (rows(); as rows) {
        <div class="group-head">
          <h2>{{ 'THUNDERSTORM.VIEW_THUNDERSTORM_PLAN.TITLE' | translate }}</h2>
        </div>
        <app-plan-rows
          emptyText="THUNDERSTORM.VIEW_THUNDERSTORM_PLAN.EMPTY"
          [columns]="columns"
          [rows]="rows"
          [full]="rows.length >= most"
          (add)="tabs.editTime()"
          (edit)="tabs.editTime($event)"
        />
      }
      <app-row-group heading="THUNDERSTORM.VIEW_THUNDERSTORM_PLAN.WEEKDAYS">
        <app-weekdays-row label="THUNDERSTORM.VIEW_THUNDERSTORM_PLAN.WEEKDAYS" [field]="tabs.plan.weekdays" />
      </app-row-group>
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class ThunderstormPlan {
  protected readonly tabs = inject(ThunderstormTabsProvider);
  private readonly times = inject(LocaleDateFormatPipe);
  /**
   * Translated once, when the component is created, so the texts have to be loaded by then.
   */
  private readonly minutes = inject(TranslateService).instant(UNITS.storm);
  /**
   * With four storms planned, `rows.length >= most` marks the list as full.
   */
  protected readonly most = THUNDERSTORM_PLAN.most;
  /**
   * In the order of the cells that `rows` builds.
   */
  protected readonly columns = [`${MODAL}.THUNDERSTORM_TIME`, `${MODAL}.DURATION`];
  /**
   * Null times give undefined, and the template leaves the list out; an empty list is truthy and
   * still shown, with its empty text. The order must stay that of `thunderstormTimes`, because
   * `editTime` takes the position of a row as an index into it. A start of 1230 is 20:30, written
   * the way the locale does.
   */
  protected readonly rows = computed(() =>
    this.tabs
      .copy()
      .thunderstormTimes?.map(({ start, duration }) => [
        this.times.transform(timeText(start), 'LT'),
        `${duration} ${this.minutes}`,
      ]),
  );
}
