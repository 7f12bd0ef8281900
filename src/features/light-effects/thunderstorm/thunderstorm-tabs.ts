import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import type { ThunderstormPara } from './thunderstorm-codes';
import { ThunderstormGeneral } from './thunderstorm-general';
import { ThunderstormPlan } from './thunderstorm-plan';
import { ThunderstormTabsProvider } from './thunderstorm-tabs.provider';

/** The thunderstorms over a tank. */
@Component({
  selector: 'app-thunderstorm-tabs',
  imports: [PageHeader, SegmentBar, Tab, TabViews, ThunderstormGeneral, ThunderstormPlan, TranslatePipe],
  providers: [ThunderstormTabsProvider],
  template: `
    <ion-header [heading]="'THUNDERSTORM.TITLE' | translate">
      <app-segment-bar [segments]="segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="general"><app-thunderstorm-general /></ng-template>
      <ng-template tab="plan"><app-thunderstorm-plan /></ng-template>
    </app-tab-views>
  `,
})
export class ThunderstormTabsPage extends DetailsPage<ThunderstormPara> {
  protected readonly editor = inject(ThunderstormTabsProvider);
  protected readonly tab = signal('general');
  protected readonly segments = computed(() => [
    {
      value: 'general',
      text: 'THUNDERSTORM.VIEW_GENERAL.TITLE',
      icon: 'settings-outline',
      ...this.editor.stateOf(this.editor.general),
    },
    {
      value: 'plan',
      text: 'THUNDERSTORM.VIEW_THUNDERSTORM_PLAN.TITLE',
      icon: 'calendar-outline',
      ...this.editor.stateOf(this.editor.plan),
    },
  ]);
}
