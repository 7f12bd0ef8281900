/*
 * Puts one form per lightbar into tabs and provides the editors that hold their values. As they
 * are provided here, the page and its forms share the same instances. The constructor starts
 * reading the controller's lightbar, then that on the bus where the device knows one, and ties the
 * saving of both together.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { knowsBusLightbar } from '@core/model/device-abilities';
import { isLargeController } from '@core/model/family';
import { LightChoices } from '../light-choices';
import { knowsCorvane } from '../lightbar-codes';
import { BusLightbarEditor, ControllerLightbarEditor } from '../lightbar-editor';
import { LightbarForm } from '../lightbar-form';

/** The lightbar of a controller and, where it knows one, that on its bus. */
@Component({
  selector: 'app-lirra-lightbar-tabs',
  imports: [LightbarForm, PageHeader, Tab, TabBar, TabViews, TranslatePipe],
  providers: [BusLightbarEditor, ControllerLightbarEditor, LightChoices],
  template: `
    <ion-header [heading]="title | translate">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="LIRRA_LIGHTBAR.TITLE_MEDRIX" [form]="controller.form">
        <app-lightbar-form [editor]="controller" [hasPort]="hasPort" />
      </ng-template>
      @if (bus) {
        <ng-template tab="LIRRA_LIGHTBAR.TITLE_MXB" [form]="bus.form">
          <app-lightbar-form [editor]="bus" />
        </ng-template>
      }
    </app-tab-views>
  `,
})
export class LirraLightbarTabsPage {
  private readonly device = inject(DEVICE);
  protected readonly hasPort = isLargeController(this.device);
  protected readonly title = `LIRRA_LIGHTBAR.${knowsCorvane(this.device) ? 'TITLE_CORVANE' : 'TITLE'}`;
  protected readonly controller = inject(ControllerLightbarEditor);
  /**
   * The bus editor is created only when it is injected here, so a device without a bus lightbar
   * gets neither the editor nor the second tab.
   */
  protected readonly bus = knowsBusLightbar(this.device) ? inject(BusLightbarEditor) : undefined;

  constructor() {
    this.controller.readPage('known');
    if (!this.bus) return;
    this.bus.readPage('known');
    // Makes the bus lightbar a part of what the controller's editor saves, which is the editor
    // both forms inject for saving.
    this.controller.saveAlong(this.bus.asPart());
  }
}
