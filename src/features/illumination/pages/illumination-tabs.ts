import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { getColorNameForChannel } from '@core/model/light-colors';
import type { IlluminationChannelPara } from '../illumination-model';
import { IlluminationTabsProvider } from '../illumination-tabs.provider';
import { IlluminationChart } from './illumination-chart';
import { IlluminationDetails } from './illumination-details';

/** One illumination channel: its day and its settings, and its day as a curve. */
@Component({
  selector: 'app-illumination-tabs',
  imports: [IlluminationChart, IlluminationDetails, PageHeader, SegmentBar, Tab, TabViews, TranslatePipe],
  providers: [IlluminationTabsProvider],
  template: `
    <ion-header
      [heading]="
        ('ILLUMINATION.ILLUMINATION' | translate) + ' ' + (index() + 1) + ' ' + (color() && (color() | translate))
      "
    >
      <app-segment-bar [segments]="segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="details"><app-illumination-details /></ng-template>
      <ng-template tab="chart"><app-illumination-chart /></ng-template>
    </app-tab-views>
  `,
})
export class IlluminationTabsPage extends DetailsPage<IlluminationChannelPara> {
  protected readonly editor = inject(IlluminationTabsProvider);
  /** Of a luminaire's LEDs. */
  protected readonly color = computed(() => getColorNameForChannel(this.editor.device, this.index()));
  protected readonly tab = signal('details');
  protected readonly segments = computed(() => [
    {
      value: 'details',
      text: 'ILLUMINATION.VIEW_DETAILS.TITLE',
      icon: 'settings-outline',
      ...this.editor.stateOf(this.editor.details),
    },
    { value: 'chart', text: 'GRAPH.TITLE', icon: 'trending-up', ...this.editor.stateOf(this.editor.chart) },
  ]);
}
