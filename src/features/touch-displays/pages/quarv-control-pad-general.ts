/*
 * Shows the general form of the control pad: sounds, brightness, change time, sensor ranges and
 * serial number. Rows with a form field are checked by the rules of ControlPadTabsProvider. The
 * ranges take another way: they are read from the copy, and an edited list goes back into it
 * through editFields, to be written with the rest on saving.
 */
import { Component, inject } from '@angular/core';
import { DisplayBrightnessRows } from '@app/feature/display-brightness-rows';
import { NumberRow, RowGroup, SettingsForm, ToggleRow, ValueRow } from '@app/forms';
import { ControlPadTabsProvider } from '../control-pad-tabs.provider';
import { SensorRangesRow } from './sensor-ranges-row';

/** Sounds, brightness and curves of the control pad. */
@Component({
  selector: 'app-quarv-control-pad-general',
  imports: [DisplayBrightnessRows, NumberRow, RowGroup, SensorRangesRow, SettingsForm, ToggleRow, ValueRow],
  template: `
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-row-group heading="QUARV_CONTROL_PAD.VIEW_GENERAL.GROUPS.BEEPER">
        <app-toggle-row label="QUARV_CONTROL_PAD.VIEW_GENERAL.KEY_BEEP" [field]="form.KeySoundEnabled" />
        <app-toggle-row label="QUARV_CONTROL_PAD.VIEW_GENERAL.ALARM_BEEP" [field]="form.AlarmSoundEnabled" />
      </app-row-group>

      <app-display-brightness-rows
        [day]="form.Bright"
        [night]="form.Dark"
        [from]="form.StartTime"
        [to]="form.EndTime"
      />

      <app-row-group heading="QUARV_CONTROL_PAD.VIEW_GENERAL.GROUPS.DISPLAY_ELEMENTS">
        <app-number-row label="QUARV_CONTROL_PAD.VIEW_GENERAL.CHANGE_TIME" unit="s" [field]="form.ChangeTime" />
      </app-row-group>

      <app-sensor-ranges-row [ranges]="pad().SensorRanges" (edited)="editor.editFields({ SensorRanges: $event })" />

      <app-row-group heading="MEDRIX_TOUCH.VIEW_GENERAL.GROUPS.PROPERTIES">
        <app-value-row label="MEDRIX_TOUCH.VIEW_GENERAL.SERIALNUMBER" [value]="pad().Serialnumber" />
      </app-row-group>
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class QuarvControlPadGeneral {
  protected readonly editor = inject(ControlPadTabsProvider);
  /**
   * Brightness is already in percent in this form, so the template passes no unit for it, unlike
   * the touch display with its 63 steps.
   */
  protected readonly form = this.editor.general;
  /**
   * The signal of the copy, so edited ranges reach their row before they are saved.
   */
  protected readonly pad = this.editor.copy;
}
