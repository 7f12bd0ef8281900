import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import type { TimerPara } from '../timer-model';
import { TimerTabsProvider } from '../timer-tabs.provider';
import { TimerMode } from './timer-mode';
import { TimerPlan } from './timer-plan';

/** One timer: the plan by which it runs, and what it does then. */
@Component({
  selector: 'app-timer-tabs',
  imports: [PageHeader, SegmentBar, Tab, TabViews, TimerMode, TimerPlan, TranslatePipe],
  providers: [TimerTabsProvider],
  template: `
    <ion-header [heading]="('TIMERS.TIMER' | translate) + ' ' + (index() + 1)">
      <app-segment-bar [segments]="segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="plan"><app-timer-plan /></ng-template>
      <ng-template tab="mode"><app-timer-mode /></ng-template>
    </app-tab-views>
  `,
})
export class TimerTabsPage extends DetailsPage<TimerPara> {
  protected readonly editor = inject(TimerTabsProvider);
  protected readonly tab = signal('plan');
  protected readonly segments = computed(() => [
    {
      value: 'plan',
      text: 'TIMERS.VIEW_TIMER_PLAN.TITLE',
      icon: 'calendar-outline',
      ...this.editor.stateOf(this.editor.plan),
    },
    {
      value: 'mode',
      text: 'TIMERS.VIEW_MODE.TITLE',
      icon: 'settings-outline',
      ...this.editor.stateOf(this.editor.mode),
    },
  ]);
}
