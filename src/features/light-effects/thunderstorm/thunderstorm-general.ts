/*
 * Binds number rows to the `general` form of the `ThunderstormTabsProvider` that the page shares
 * between its tabs. What is typed there reaches the device when the settings form emits `save` and
 * `writePage()` runs. The two blocks below the rows work differently: `ThunderstormStart` and
 * `FlashButtons` send their commands themselves, so they take effect without a save although they
 * sit inside the settings form.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NumberRow, RowGroup, SettingsForm } from '@app/forms';
import { UNITS } from '../units';
import { FlashButtons } from './flash-buttons';
import { ThunderstormStart } from './thunderstorm-start';
import { ThunderstormTabsProvider } from './thunderstorm-tabs.provider';

/** How thunderstorms are and how often they come by themselves; and one by hand. */
@Component({
  selector: 'app-thunderstorm-general',
  imports: [FlashButtons, NumberRow, RowGroup, SettingsForm, ThunderstormStart, TranslatePipe],
  template: `
    <app-settings-form [known]="tabs.known()" [savable]="tabs.savable()" (save)="tabs.writePage()">
      <app-row-group heading="THUNDERSTORM.VIEW_GENERAL.GROUPS.SETTINGS">
        <app-number-row label="THUNDERSTORM.VIEW_GENERAL.INTENSITY" [field]="form.intensity" />
        <app-number-row label="THUNDERSTORM.VIEW_GENERAL.DARKENING" unit="%" [field]="form.darkening" />
        <app-number-row label="THUNDERSTORM.VIEW_GENERAL.FLASH_BRIGHTNESS" unit="%" [field]="form.flashBrightness" />
      </app-row-group>
      <app-row-group heading="THUNDERSTORM.VIEW_GENERAL.GROUPS.RANDOM">
        <app-number-row
          label="THUNDERSTORM.VIEW_GENERAL.RND_DURATION"
          [unit]="units.storm"
          [field]="form.rndDuration"
        />
        <app-number-row
          label="THUNDERSTORM.VIEW_GENERAL.RND_MIN_WAIT"
          [unit]="units.stormWait"
          [field]="form.rndMinWait"
        />
        <app-number-row
          label="THUNDERSTORM.VIEW_GENERAL.RND_MAX_WAIT"
          [unit]="units.stormWait"
          [field]="form.rndMaxWait"
        />
      </app-row-group>
      <app-thunderstorm-start heading="THUNDERSTORM.VIEW_GENERAL.GROUPS.START_MANUALLY" />
      <div class="group-head">
        <h2>{{ 'THUNDERSTORM.VIEW_GENERAL.GROUPS.FLASH_MANUALLY' | translate }}</h2>
      </div>
      <app-flash-buttons />
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class ThunderstormGeneral {
  protected readonly tabs = inject(ThunderstormTabsProvider);
  /**
   * Has to stay below `tabs`, since field initializers run in the order in which they are written.
   * It is the same form that the page hands to this tab.
   */
  protected readonly form = this.tabs.general;
  /**
   * The random storms mix two units: `storm` is minutes and `stormWait` is hours. A duration of 2
   * therefore means two minutes, a wait of 2 two hours.
   */
  protected readonly units = UNITS;
}
