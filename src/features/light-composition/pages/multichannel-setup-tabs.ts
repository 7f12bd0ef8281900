import { Component, computed, inject, linkedSignal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { type MultichannelGroup, MultichannelSetupTabsProvider } from '../multichannel-setup-tabs.provider';
import { ChartMultichannelSetup } from './chart-multichannel-setup';
import { MultichannelSetupDetails } from './multichannel-setup-details';

/** Several channels that work as one lamp: their day as a curve, and which ones they are. */
@Component({
  selector: 'app-multichannel-setup-tabs',
  imports: [ChartMultichannelSetup, MultichannelSetupDetails, PageHeader, SegmentBar, Tab, TabViews, TranslatePipe],
  providers: [MultichannelSetupTabsProvider],
  template: `
    <ion-header [heading]="'MULTICHANNEL_SETUP.TITLE' | translate">
      <app-segment-bar [segments]="segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="chart"><app-chart-multichannel-setup /></ng-template>
      <ng-template tab="details"><app-multichannel-setup-details /></ng-template>
    </app-tab-views>
  `,
})
export class MultichannelSetupTabsPage extends DetailsPage<MultichannelGroup> {
  protected readonly editor = inject(MultichannelSetupTabsProvider);
  /** Without a day there is no curve to look at. */
  protected readonly tab = linkedSignal<boolean, string>({
    source: this.editor.known,
    computation: (isKnown) => (isKnown && !untracked(this.editor.points).length ? 'details' : 'chart'),
  });
  protected readonly segments = computed(() => [
    { value: 'chart', text: 'GRAPH.TITLE', icon: 'trending-up', changed: this.editor.chart().dirty() },
    {
      value: 'details',
      text: 'MULTICHANNEL_SETUP.VIEW_DETAILS.TITLE',
      icon: 'settings-outline',
      changed: this.editor.details().dirty(),
    },
  ]);
}
