/*
 * Holds the two tabs of the control pad and starts reading it as soon as the page is created.
 * ControlPadTabsProvider is provided here, so both tabs inject the same editor and lose it
 * together with the page. There is no notice for a missing display as on the touch display's page.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { ControlPadTabsProvider } from '../control-pad-tabs.provider';
import { QuarvControlPadDesign } from './quarv-control-pad-design';
import { QuarvControlPadGeneral } from './quarv-control-pad-general';

/** The display with keys that belongs to a controller: how it behaves, and how it looks. */
@Component({
  selector: 'app-quarv-control-pad-tabs',
  imports: [PageHeader, QuarvControlPadDesign, QuarvControlPadGeneral, Tab, TabBar, TabViews, TranslatePipe],
  providers: [ControlPadTabsProvider],
  template: `
    <ion-header [heading]="'QUARV_CONTROL_PAD.TITLE' | translate">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="MEDRIX_TOUCH.VIEW_GENERAL.TITLE" icon="settings-outline" [form]="editor.general">
        <app-quarv-control-pad-general />
      </ng-template>
      <ng-template tab="MEDRIX_TOUCH.VIEW_DESIGN.TITLE" icon="color-palette-outline" [form]="editor.design">
        <app-quarv-control-pad-design />
      </ng-template>
    </app-tab-views>
  `,
})
export class QuarvControlPadTabsPage {
  /**
   * Each tab view gets its own form of this editor.
   */
  protected readonly editor = inject(ControlPadTabsProvider);

  constructor() {
    this.editor.readPage();
  }
}
