import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { chartSegment, DeviceChart } from '@app/feature/device-chart';
import { Modals } from '@app/navigation/modals';
import { pageNamed } from '@app/navigation/page';
import { PageHeader } from '@app/widgets/page-header';
import { type Segment, SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { DosageTabsProvider } from '../dosage-tabs.provider';
import type { DosingPumpPara } from '../dosing-pump-model';
import { DosingPlan } from './dosing-plan';
import { DosingSettings } from './dosing-settings';

/** In place of the chart, behind which there is only a modal. */
const UPDATE = 'update';

/** One dosing pump: what it is, when it doses, and what it has dosed. */
@Component({
  selector: 'app-dosing-tabs',
  imports: [DeviceChart, DosingPlan, DosingSettings, PageHeader, SegmentBar, Tab, TabViews, TranslatePipe],
  providers: [DosageTabsProvider],
  template: `
    <ion-header [heading]="('DOSAGE.DOSING_PUMP' | translate) + ' ' + (index() + 1)">
      <app-segment-bar
        [segments]="segments()"
        [chosen]="isTelling() ? UPDATE : tab()"
        (chosenChange)="choose($event)"
      />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="settings"><app-dosing-settings /></ng-template>
      <ng-template tab="plan"><app-dosing-plan /></ng-template>
      <ng-template tab="chart"><app-device-chart kind="dosingPumps" [index]="index()" [editor]="editor" /></ng-template>
    </app-tab-views>
  `,
})
export class DosingTabsPage extends DetailsPage<DosingPumpPara> {
  protected readonly editor = inject(DosageTabsProvider);
  private readonly modals = inject(Modals);
  protected readonly tab = signal('settings');
  private readonly chart = chartSegment(this.editor);
  private readonly hasChart = supports(this.editor.device, 'dosingPump', 'measurementDataMinFirmware');
  /** Tells that newer firmware records the doses. */
  private readonly update = this.editor.device.family === Family.Medrix4 && pageNamed('update-required-modal');
  protected readonly UPDATE = UPDATE;
  protected readonly isTelling = signal(false);

  protected readonly segments = computed((): Segment[] => [
    {
      value: 'settings',
      text: 'DOSAGE.VIEW_SETTINGS.TITLE',
      icon: 'settings-outline',
      ...this.editor.stateOf(this.editor.settings),
    },
    {
      value: 'plan',
      text: 'DOSAGE.VIEW_DOSING_PLAN.TITLE',
      icon: 'calendar-outline',
      disabled: this.editor.copy().mode_SwitchIndex,
      ...this.editor.stateOf(this.editor.plan),
    },
    ...(this.hasChart ? [this.chart()] : []),
    ...(this.update && !this.hasChart ? [{ value: UPDATE, text: 'GRAPH.TITLE', icon: 'information-circle' }] : []),
  ]);

  protected async choose(segment: string): Promise<void> {
    if (segment !== UPDATE || !this.update) return this.tab.set(segment);
    this.isTelling.set(true);
    await this.modals.open(this.update);
    this.isTelling.set(false);
  }
}
