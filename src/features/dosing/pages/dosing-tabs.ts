import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { chartState, DeviceChart } from '@app/feature/device-chart';
import { Modals } from '@app/navigation/modals';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { UpdateRequiredModal } from '@features/firmware/pages';
import { DosageTabsProvider } from '../dosage-tabs.provider';
import type { DosingPumpPara } from '../dosing-pump-model';
import { DosingPlan } from './dosing-plan';
import { DosingSettings } from './dosing-settings';

/** One dosing pump: what it is, when it doses, and what it has dosed. */
@Component({
  selector: 'app-dosing-tabs',
  imports: [DeviceChart, DosingPlan, DosingSettings, PageHeader, Tab, TabBar, TabViews, TranslatePipe],
  providers: [DosageTabsProvider],
  template: `
    <ion-header [heading]="('DOSAGE.DOSING_PUMP' | translate) + ' ' + (index() + 1)">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="DOSAGE.VIEW_SETTINGS.TITLE" icon="settings-outline" [form]="editor.settings">
        <app-dosing-settings />
      </ng-template>
      <ng-template
        tab="DOSAGE.VIEW_DOSING_PLAN.TITLE"
        icon="calendar-outline"
        [form]="editor.plan"
        [state]="{ disabled: editor.copy().mode_SwitchIndex }"
      >
        <app-dosing-plan />
      </ng-template>
      @if (hasChart) {
        <ng-template tab="GRAPH.TITLE" [state]="chart()">
          <app-device-chart kind="dosingPumps" [index]="index()" [editor]="editor" />
        </ng-template>
      } @else if (canUpdate) {
        <ng-template tab="GRAPH.TITLE" icon="information-circle" [state]="{ instead: tellOfUpdate }" />
      }
    </app-tab-views>
  `,
})
export class DosingTabsPage extends DetailsPage<DosingPumpPara> {
  protected readonly editor = inject(DosageTabsProvider);
  private readonly modals = inject(Modals);
  protected readonly chart = chartState(this.editor);
  protected readonly hasChart = supports(this.editor.device, 'dosingPump', 'measurementDataMinFirmware');
  /** Newer firmware records the doses. */
  protected readonly canUpdate = this.editor.device.family === Family.Medrix4;
  protected readonly tellOfUpdate = () => this.modals.open(UpdateRequiredModal);
}
