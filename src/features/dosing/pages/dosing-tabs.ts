import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { DosageTabsProvider } from '../dosage-tabs.provider';
import type { DosingPumpPara } from '../dosing-pump-model';
import { DosingPlan } from './dosing-plan';
import { DosingSettings } from './dosing-settings';

/** One dosing pump: what it is, and when it doses. */
@Component({
  selector: 'app-dosing-tabs',
  imports: [DosingPlan, DosingSettings, PageHeader, SegmentBar, Tab, TabViews, TranslatePipe],
  providers: [DosageTabsProvider],
  template: `
    <ion-header [heading]="('DOSAGE.DOSING_PUMP' | translate) + ' ' + (index() + 1)">
      <app-segment-bar [segments]="segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="settings"><app-dosing-settings /></ng-template>
      <ng-template tab="plan"><app-dosing-plan /></ng-template>
    </app-tab-views>
  `,
})
export class DosingTabsPage extends DetailsPage<DosingPumpPara> {
  protected readonly editor = inject(DosageTabsProvider);
  protected readonly tab = signal('settings');
  protected readonly segments = computed(() => [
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
  ]);
}
