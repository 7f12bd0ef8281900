import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NumberRow, RowGroup, SettingsForm, ToggleRow } from '@app/forms';
import { doubleCheckUnit, nameOf, unitOf, usedSlots } from './ion-warden-model';
import { IonWardenTabsProvider } from './ion-warden-tabs.provider';

/** What is right for the tank, and what happens when a value leaves it. */
@Component({
  selector: 'app-ion-warden-control',
  imports: [NumberRow, RowGroup, SettingsForm, ToggleRow, TranslatePipe],
  template: `
    <app-settings-form [known]="tabs.known()" [savable]="tabs.savable()" (save)="tabs.writePage()">
      <div class="lines double">
        @for (ion of ions(); track ion.slot) {
          <app-row-group [heading]="ion.name">
            <app-toggle-row label="WARDEN.ION_WARDEN.TABLE_CONTROL.ACTIVE" [field]="ion.active" />
            <app-number-row
              data-tour="nominal"
              label="WARDEN.GENERAL.NOMINAL_VALUE"
              [field]="ion.nominalValue"
              [unit]="ion.unit"
            />
            <app-toggle-row data-tour="monitoring" label="WARDEN.GENERAL.ALARM" [field]="ion.alarm" />
            <app-toggle-row
              data-tour="control-off"
              label="WARDEN.GENERAL.DEACTIVATE_CONTROL"
              [field]="ion.controlOff"
            />
            <app-number-row
              data-tour="limits"
              label="WARDEN.ION_WARDEN.TABLE_CONTROL.LOWERTHRESHOLD"
              [field]="ion.lower"
              [unit]="ion.unit"
            />
            <app-number-row
              label="WARDEN.ION_WARDEN.TABLE_CONTROL.UPPERTHRESHOLD"
              [field]="ion.upper"
              [unit]="ion.unit"
            />
            <app-number-row
              data-tour="offset"
              label="WARDEN.ION_WARDEN.TABLE_CONTROL.OFFSET"
              [field]="ion.offset"
              [unit]="ion.unit"
            />
            <app-number-row
              data-tour="double-check"
              label="WARDEN.ION_WARDEN.TABLE_CONTROL.DOUBLECHECKPPM"
              [field]="ion.doubleCheck"
              [unit]="ion.doubleCheckUnit"
            />
          </app-row-group>
        }
      </div>
      <p>{{ 'WARDEN.ION_WARDEN.TABLE_CONTROL.DOUBLECHECK_INFO' | translate }}</p>
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class IonWardenControlPage {
  protected readonly tabs = inject(IonWardenTabsProvider);
  private readonly slots = computed(() => usedSlots(this.tabs.copy()), { equal: (a, b) => `${a}` === `${b}` });

  protected readonly ions = computed(() =>
    this.slots().map((slot) => {
      const { control: form, stored } = this.tabs;
      const type = stored[`sensorType${slot}`];
      return {
        slot,
        name: nameOf(type),
        unit: unitOf(type),
        doubleCheckUnit: doubleCheckUnit(type),
        active: form[`sensorActive${slot}`],
        nominalValue: form[`nominalValue${slot}`],
        alarm: form[`alarmEnabled${slot}`],
        controlOff: form[`alarmControlOff${slot}`],
        lower: form[`alarmLowerThreshold${slot}`],
        upper: form[`alarmUpperThreshold${slot}`],
        offset: form[`offset${slot}`],
        doubleCheck: form[`doubleCheck${slot}`],
      };
    }),
  );
}
