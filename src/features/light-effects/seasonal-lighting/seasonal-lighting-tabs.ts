import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { SeasonalLightingChart } from './seasonal-lighting-chart';
import type { SeasonalLightingPara } from './seasonal-lighting-codes';
import { SeasonalLightingDetails } from './seasonal-lighting-details';
import { SeasonalLightingTabsProvider } from './seasonal-lighting-tabs.provider';

/** How the light changes over the year. */
@Component({
  selector: 'app-seasonal-lighting-tabs',
  imports: [PageHeader, SeasonalLightingChart, SeasonalLightingDetails, SegmentBar, Tab, TabViews, TranslatePipe],
  providers: [SeasonalLightingTabsProvider],
  template: `
    <ion-header [heading]="'SEASONAL_LIGHTING.TITLE' | translate">
      <app-segment-bar [segments]="segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="details"><app-seasonal-lighting-details /></ng-template>
      <ng-template tab="chart"><app-seasonal-lighting-chart /></ng-template>
    </app-tab-views>
  `,
})
export class SeasonalLightingTabsPage extends DetailsPage<SeasonalLightingPara> {
  protected readonly editor = inject(SeasonalLightingTabsProvider);
  protected readonly tab = signal('details');
  protected readonly segments = computed(() => [
    {
      value: 'details',
      text: 'SEASONAL_LIGHTING.VIEW_DETAILS.TITLE',
      icon: 'settings-outline',
      ...this.editor.stateOf(this.editor.details),
    },
    { value: 'chart', text: 'GRAPH.TITLE', icon: 'trending-up', ...this.editor.stateOf(this.editor.chart) },
  ]);
}
