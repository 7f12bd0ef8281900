import { Component, computed, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { LevelControls } from './level-controls';
import { LevelSensors } from './level-sensors';

/** The level controls of a device, and the sensors that they watch. */
@Component({
  selector: 'app-level-controls-tabs',
  imports: [LevelControls, LevelSensors, PageHeader, SegmentBar, Tab, TabViews, TranslatePipe],
  template: `
    <ion-header [heading]="'LEVEL_CONTROLS.VIEW_OVERVIEW.TITLE' | translate">
      <app-segment-bar [segments]="segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="controls"><app-level-controls /></ng-template>
      <ng-template tab="sensors"><app-level-sensors /></ng-template>
    </app-tab-views>
  `,
})
export class LevelControlsTabsPage {
  private readonly sensors = viewChild(LevelSensors);
  protected readonly tab = signal('controls');
  protected readonly segments = computed(() => [
    { value: 'controls', text: 'LEVEL_CONTROLS.TAB', icon: 'list' },
    {
      value: 'sensors',
      text: 'LEVEL_CONTROLS.VIEW_SENSORS.TITLE',
      icon: 'thermometer-outline',
      changed: this.sensors()?.editor.changed() ?? false,
    },
  ]);
}
