import { Component, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { LevelControls } from './level-controls';
import { LevelSensors } from './level-sensors';

/** The level controls of a device, and the sensors that they watch. */
@Component({
  selector: 'app-level-controls-tabs',
  imports: [LevelControls, LevelSensors, PageHeader, Tab, TabBar, TabViews, TranslatePipe],
  template: `
    <ion-header [heading]="'LEVEL_CONTROLS.VIEW_OVERVIEW.TITLE' | translate">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      <ng-template tab="LEVEL_CONTROLS.TAB" icon="list">
        <app-level-controls />
      </ng-template>
      <ng-template
        tab="LEVEL_CONTROLS.VIEW_SENSORS.TITLE"
        icon="thermometer-outline"
        [state]="{ changed: sensors()?.editor.changed() }"
      >
        <app-level-sensors />
      </ng-template>
    </app-tab-views>
  `,
})
export class LevelControlsTabsPage {
  protected readonly sensors = viewChild(LevelSensors);
}
