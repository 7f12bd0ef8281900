import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { DeviceChart } from '@app/feature/device-chart';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { AnalyserTabsProvider } from '../analyser-tabs.provider';
import { KhWardenControlPage } from './kh-warden-control';
import type { KhWardenPagePara } from './kh-warden-model';
import { KhWardenSettingsPage } from './kh-warden-settings';
import { KhWardenTabsProvider } from './kh-warden-tabs.provider';

/** The analyser of the carbonate hardness: what it measures and how, what it steers by that, and what it has measured. */
@Component({
  selector: 'app-kh-warden-tabs',
  imports: [DeviceChart, KhWardenControlPage, KhWardenSettingsPage, PageHeader, Tab, TabBar, TabViews, TranslatePipe],
  providers: [KhWardenTabsProvider, { provide: AnalyserTabsProvider, useExisting: KhWardenTabsProvider }],
  template: `
    <ion-header
      [heading]="'WARDEN.KH_WARDEN.TITLE' | translate"
      [knowledgeBase]="'URLS.KNOWLEDGEBASE.PAGE_KHW' | translate"
    >
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="WARDEN.GENERAL.VIEW_SETTINGS" icon="settings-outline" [form]="editor.settings">
        <app-kh-warden-settings />
      </ng-template>
      <ng-template
        tab="WARDEN.GENERAL.VIEW_CONTROL"
        icon="calendar-outline"
        [form]="editor.control"
        [state]="{ disabled: !editor.copy().enabled }"
      >
        <app-kh-warden-control />
      </ng-template>
      @if (editor.hasChart) {
        <ng-template tab="GRAPH.TITLE" [state]="editor.chart()">
          <app-device-chart kind="khWarden" [index]="0" [editor]="editor" />
        </ng-template>
      }
    </app-tab-views>
  `,
})
export class KhWardenTabsPage extends DetailsPage<KhWardenPagePara> {
  protected readonly editor = inject(KhWardenTabsProvider);
}
