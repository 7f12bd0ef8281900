/*
 * Puts the two thunderstorm tabs on one page and gives each the form that belongs to it.
 * `ThunderstormTabsProvider` is provided by this component, so the page and both tabs share one
 * instance, which lives as long as the page does. Providing it in a tab instead would give that
 * tab a working copy of its own.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import type { ThunderstormPara } from './thunderstorm-codes';
import { ThunderstormGeneral } from './thunderstorm-general';
import { ThunderstormPlan } from './thunderstorm-plan';
import { ThunderstormTabsProvider } from './thunderstorm-tabs.provider';

/** The thunderstorms over a tank. */
@Component({
  selector: 'app-thunderstorm-tabs',
  imports: [PageHeader, Tab, TabBar, TabViews, ThunderstormGeneral, ThunderstormPlan, TranslatePipe],
  providers: [ThunderstormTabsProvider],
  template: `
    <ion-header [heading]="'THUNDERSTORM.TITLE' | translate">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="THUNDERSTORM.VIEW_GENERAL.TITLE" icon="settings-outline" [form]="editor.general">
        <app-thunderstorm-general />
      </ng-template>
      <ng-template tab="THUNDERSTORM.VIEW_THUNDERSTORM_PLAN.TITLE" icon="calendar-outline" [form]="editor.plan">
        <app-thunderstorm-plan />
      </ng-template>
    </app-tab-views>
  `,
})
export class ThunderstormTabsPage extends DetailsPage<ThunderstormPara> {
  /**
   * Gets the instance from this component's own `providers`. The template needs it to hand
   * `general` and `plan` to the tabs.
   */
  protected readonly editor = inject(ThunderstormTabsProvider);
}
