import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { NumberRow, RowGroup, SettingsForm, ToggleRow, ValueRow } from '@app/forms';
import { LevelInputEditor } from '../level-input-editor';

/** The level switches of a device: whether they are in the water, and how they are read. */
@Component({
  selector: 'app-level-sensors',
  imports: [ListPagesBar, NumberRow, RowGroup, SettingsForm, ToggleRow, TranslatePipe, ValueRow],
  providers: [LevelInputEditor],
  template: `
    <app-list-pages [of]="editor" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <div class="lines">
        @for (sensor of editor.rows(); track sensor) {
          @let state = sensor.copy();
          <app-row-group
            [heading]="('LEVEL_CONTROLS.LEVEL_CONTROL_SENSOR' | translate) + ' ' + (state.resourceIndex + 1)"
          >
            <app-value-row
              label="LEVEL_CONTROLS.VIEW_SENSORS.STATE_DIRECT"
              [value]="mark(state.LevelSwitchStateDirect)"
            />
            <app-value-row
              label="LEVEL_CONTROLS.VIEW_SENSORS.STATE_DELAYED"
              [value]="mark(state.LevelSwitchStateDelayed)"
            />
            <app-number-row
              label="LEVEL_CONTROLS.VIEW_SENSORS.REACT_DURATION"
              unit="s"
              [field]="sensor.form.ReactDuration"
            />
            <app-toggle-row label="LEVEL_CONTROLS.VIEW_SENSORS.INVERT" [field]="sensor.form.InvertInput" />
          </app-row-group>
        } @empty {
          <p class="nothing">{{ 'LEVEL_CONTROLS.VIEW_SENSORS.NONE_INSTALLED' | translate }}</p>
        }
      </div>
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class LevelSensors {
  readonly editor = inject(LevelInputEditor);

  constructor() {
    this.editor.readPage('known');
  }

  /** As in the list of the controls. */
  protected readonly mark = (isWet: boolean | null): string | null => (isWet === null ? null : isWet ? '√' : '-');
}
