import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import type { TimerPara } from '../timer-model';
import { TimerTabsProvider } from '../timer-tabs.provider';
import { TimerMode } from './timer-mode';
import { TimerPlan } from './timer-plan';

/** One timer: the plan by which it runs, and what it does then. */
@Component({
  selector: 'app-timer-tabs',
  imports: [PageHeader, Tab, TabBar, TabViews, TimerMode, TimerPlan, TranslatePipe],
  providers: [TimerTabsProvider],
  template: `
    <ion-header [heading]="('TIMERS.TIMER' | translate) + ' ' + (index() + 1)">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="TIMERS.VIEW_TIMER_PLAN.TITLE" icon="calendar-outline" [form]="editor.plan">
        <app-timer-plan />
      </ng-template>
      <ng-template tab="TIMERS.VIEW_MODE.TITLE" icon="settings-outline" [form]="editor.mode">
        <app-timer-mode />
      </ng-template>
    </app-tab-views>
  `,
})
export class TimerTabsPage extends DetailsPage<TimerPara> {
  protected readonly editor = inject(TimerTabsProvider);
}
