/*
 * Frames the chart and the details as two tabs over one group. The page provides
 * `MultichannelSetupTabsProvider` itself, so both tabs inject the same instance and an edit in one
 * shows in the other. Each tab is bound to its own form of that editor.
 */
import { Component, inject, linkedSignal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { type MultichannelGroup, MultichannelSetupTabsProvider } from '../multichannel-setup-tabs.provider';
import { ChartMultichannelSetup } from './chart-multichannel-setup';
import { MultichannelSetupDetails } from './multichannel-setup-details';

/** Several channels that work as one lamp: their day as a curve, and which ones they are. */
@Component({
  selector: 'app-multichannel-setup-tabs',
  imports: [ChartMultichannelSetup, MultichannelSetupDetails, PageHeader, Tab, TabBar, TabViews, TranslatePipe],
  providers: [MultichannelSetupTabsProvider],
  template: `
    <ion-header [heading]="'MULTICHANNEL_SETUP.TITLE' | translate">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views [(chosen)]="tab">
      <ng-template tab="GRAPH.TITLE" name="chart" icon="trending-up" [form]="editor.chart">
        <app-chart-multichannel-setup />
      </ng-template>
      <ng-template
        tab="MULTICHANNEL_SETUP.VIEW_DETAILS.TITLE"
        name="details"
        icon="settings-outline"
        [form]="editor.details"
      >
        <app-multichannel-setup-details />
      </ng-template>
    </app-tab-views>
  `,
})
export class MultichannelSetupTabsPage extends DetailsPage<MultichannelGroup> {
  protected readonly editor = inject(MultichannelSetupTabsProvider);
  /** Without a day there is no curve to look at. */
  protected readonly tab = linkedSignal<boolean, string>({
    source: this.editor.known,
    // Runs again only when `known` changes. The points are read untracked, as otherwise adding the
    // first or deleting the last one would throw the user out of the open tab. Until the group is
    // known, the chart is chosen.
    computation: (isKnown) => (isKnown && !untracked(this.editor.points).length ? 'details' : 'chart'),
  });
}
