/*
 * Splits one stream group into a tab for its intervals and a tab for its pumps. Both tabs work on
 * the one editor that the page provides, but each is tied to a different form of it. The pumps tab
 * gets its settings form here, with saving passed to the editor, while the intervals tab is left
 * to its own component.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { SettingsForm } from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { PumpAssignment } from '../pump-assignment';
import type { StreamGroupPara } from '../stream-group-model';
import { StreamGroupTabsProvider } from '../stream-group-tabs.provider';
import { StreamGroupIntervals } from './stream-group-intervals';

/** One stream group: its waves over the day, and its pumps. */
@Component({
  selector: 'app-stream-group-tabs',
  imports: [PageHeader, PumpAssignment, SettingsForm, StreamGroupIntervals, Tab, TabBar, TabViews, TranslatePipe],
  providers: [StreamGroupTabsProvider],
  template: `
    <ion-header [heading]="('STREAM_GROUPS.STREAM_GROUP' | translate) + ' ' + (index() + 1)">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="STREAM_GROUPS.TAB_INTERVALS" icon="time-outline" [form]="editor.intervals">
        <app-stream-group-intervals />
      </ng-template>
      <ng-template tab="STREAM_GROUPS.GROUPS.PUMP_ASSIGNMENT" icon="water" [form]="editor.pumps">
        <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
          <app-pump-assignment />
        </app-settings-form>
      </ng-template>
    </app-tab-views>
  `,
})
export class StreamGroupTabsPage extends DetailsPage<StreamGroupPara> {
  /**
   * Made for this page by its own providers. The components in the tabs inject the same instance,
   * so a change in one tab is known to the other.
   */
  protected readonly editor = inject(StreamGroupTabsProvider);
}
