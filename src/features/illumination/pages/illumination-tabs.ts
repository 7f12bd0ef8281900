import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { getColorNameForChannel } from '@core/model/light-colors';
import type { IlluminationChannelPara } from '../illumination-model';
import { IlluminationTabsProvider } from '../illumination-tabs.provider';
import { IlluminationChart } from './illumination-chart';
import { IlluminationDetails } from './illumination-details';

/** One illumination channel: its day and its settings, and its day as a curve. */
@Component({
  selector: 'app-illumination-tabs',
  imports: [IlluminationChart, IlluminationDetails, PageHeader, Tab, TabBar, TabViews, TranslatePipe],
  providers: [IlluminationTabsProvider],
  template: `
    <ion-header
      [heading]="
        ('ILLUMINATION.ILLUMINATION' | translate) + ' ' + (index() + 1) + ' ' + (color() && (color() | translate))
      "
    >
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="ILLUMINATION.VIEW_DETAILS.TITLE" icon="settings-outline" [form]="editor.details">
        <app-illumination-details />
      </ng-template>
      <ng-template tab="GRAPH.TITLE" icon="trending-up" [form]="editor.chart">
        <app-illumination-chart />
      </ng-template>
    </app-tab-views>
  `,
})
export class IlluminationTabsPage extends DetailsPage<IlluminationChannelPara> {
  protected readonly editor = inject(IlluminationTabsProvider);
  /** Of a luminaire's LEDs. */
  protected readonly color = computed(() => getColorNameForChannel(this.editor.device, this.index()));
}
