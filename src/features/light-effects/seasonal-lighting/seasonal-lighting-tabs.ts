import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { SeasonalLightingChart } from './seasonal-lighting-chart';
import type { SeasonalLightingPara } from './seasonal-lighting-codes';
import { SeasonalLightingDetails } from './seasonal-lighting-details';
import { SeasonalLightingTabsProvider } from './seasonal-lighting-tabs.provider';

/** How the light changes over the year. */
@Component({
  selector: 'app-seasonal-lighting-tabs',
  imports: [PageHeader, SeasonalLightingChart, SeasonalLightingDetails, Tab, TabBar, TabViews, TranslatePipe],
  providers: [SeasonalLightingTabsProvider],
  template: `
    <ion-header [heading]="'SEASONAL_LIGHTING.TITLE' | translate">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="SEASONAL_LIGHTING.VIEW_DETAILS.TITLE" icon="settings-outline" [form]="editor.details">
        <app-seasonal-lighting-details />
      </ng-template>
      <ng-template tab="GRAPH.TITLE" icon="trending-up" [form]="editor.chart">
        <app-seasonal-lighting-chart />
      </ng-template>
    </app-tab-views>
  `,
})
export class SeasonalLightingTabsPage extends DetailsPage<SeasonalLightingPara> {
  protected readonly editor = inject(SeasonalLightingTabsProvider);
}
