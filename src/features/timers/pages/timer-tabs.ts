import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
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
    <ion-header [heading]="('TIMERS.TIMER' | translate) + ' ' + (timerIndex() + 1)">
      <app-segment-bar [segments]="segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="plan"><app-timer-plan /></ng-template>
      <ng-template tab="mode"><app-timer-mode /></ng-template>
    </app-tab-views>
  `,
})
export class TimerTabsPage {
  readonly timerIndex = input(0);
  /** Hears of each read, so that the page below shows the same. */
  readonly callback = input<(index: number, timer: TimerPara) => void>();

  private readonly tabs = inject(TimerTabsProvider);
  protected readonly tab = signal('plan');
  protected readonly segments = computed(() => [
    {
      value: 'plan',
      text: 'TIMERS.VIEW_TIMER_PLAN.TITLE',
      icon: 'calendar-outline',
      changed: this.tabs.plan().dirty(),
    },
    { value: 'mode', text: 'TIMERS.VIEW_MODE.TITLE', icon: 'settings-outline', changed: this.tabs.mode().dirty() },
  ]);

  ionViewWillEnter(): void {
    this.tabs.open(this.timerIndex(), this.callback());
  }
}
