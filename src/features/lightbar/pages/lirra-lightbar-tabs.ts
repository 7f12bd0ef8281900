import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { knowsBusLightbar } from '@core/model/device-abilities';
import { isLargeController } from '@core/model/family';
import { LightChoices } from '../light-choices';
import { knowsCorvane } from '../lightbar-codes';
import { BusLightbarEditor, ControllerLightbarEditor } from '../lightbar-editor';
import { LightbarForm } from '../lightbar-form';

/** The lightbar of a controller and, where it knows one, that on its bus. */
@Component({
  selector: 'app-lirra-lightbar-tabs',
  imports: [LightbarForm, PageHeader, SegmentBar, Tab, TabViews, TranslatePipe],
  providers: [BusLightbarEditor, ControllerLightbarEditor, LightChoices],
  template: `
    <ion-header [heading]="title | translate">
      <app-segment-bar [segments]="segments()" [(chosen)]="chosen" />
    </ion-header>
    <app-tab-views [chosen]="chosen()">
      <ng-template tab="medrix"><app-lightbar-form [editor]="controller" [hasPort]="hasPort" /></ng-template>
      @if (bus) {
        <ng-template tab="mxb"><app-lightbar-form [editor]="bus" /></ng-template>
      }
    </app-tab-views>
  `,
})
export class LirraLightbarTabsPage {
  private readonly device = inject(DEVICE);
  protected readonly chosen = signal('medrix');
  protected readonly hasPort = isLargeController(this.device);
  protected readonly title = `LIRRA_LIGHTBAR.${knowsCorvane(this.device) ? 'TITLE_CORVANE' : 'TITLE'}`;
  protected readonly controller = inject(ControllerLightbarEditor);
  protected readonly bus = knowsBusLightbar(this.device) ? inject(BusLightbarEditor) : undefined;

  protected readonly segments = computed(() =>
    this.bus
      ? [
          {
            value: 'medrix',
            text: 'LIRRA_LIGHTBAR.TITLE_MEDRIX',
            ...this.controller.stateOf(this.controller.form),
          },
          { value: 'mxb', text: 'LIRRA_LIGHTBAR.TITLE_MXB', ...this.bus.stateOf(this.bus.form) },
        ]
      : [],
  );

  constructor() {
    this.controller.readPage('known');
    if (!this.bus) return;
    this.bus.readPage('known');
    this.controller.saveAlong(this.bus.asPart());
  }
}
