import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { NumberRow, RowGroup, SettingsForm, SliderRow, TimeRow, ToggleRow, ValueRow, WriteAccess } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { ControlPadTabsProvider } from '../control-pad-tabs.provider';
import { MedrixTouchSensorRangeModal } from '../pages';

/** Sounds, brightness and curves of the control pad. */
@Component({
  selector: 'app-quarv-control-pad-general',
  imports: [IonIcon, NumberRow, RowGroup, SettingsForm, SliderRow, TimeRow, ToggleRow, TranslatePipe, ValueRow],
  template: `
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.WritePage()">
      <app-row-group heading="QUARV_CONTROL_PAD.VIEW_GENERAL.GROUPS.BEEPER">
        <app-toggle-row label="QUARV_CONTROL_PAD.VIEW_GENERAL.KEY_BEEP" [field]="form.KeySoundEnabled" />
        <app-toggle-row label="QUARV_CONTROL_PAD.VIEW_GENERAL.ALARM_BEEP" [field]="form.AlarmSoundEnabled" />
      </app-row-group>

      <app-row-group heading="MEDRIX_TOUCH.VIEW_GENERAL.GROUPS.DISPLAY_BRIGHTNESS">
        <app-slider-row light label="MEDRIX_TOUCH.VIEW_GENERAL.BRIGHTNESS" unit="%" [field]="form.Bright" />
        <app-slider-row light label="MEDRIX_TOUCH.VIEW_GENERAL.DARKEN" unit="%" [field]="form.Dark" />
        <app-time-row label="MEDRIX_TOUCH.VIEW_GENERAL.DARKEN_START" [field]="form.StartTime" />
        <app-time-row label="MEDRIX_TOUCH.VIEW_GENERAL.DARKEN_END" [field]="form.EndTime" />
      </app-row-group>

      <app-row-group heading="QUARV_CONTROL_PAD.VIEW_GENERAL.GROUPS.DISPLAY_ELEMENTS">
        <app-number-row label="QUARV_CONTROL_PAD.VIEW_GENERAL.CHANGE_TIME" unit="s" [field]="form.ChangeTime" />
      </app-row-group>

      @if (pad().SensorRanges.length) {
        <app-row-group heading="MEDRIX_TOUCH.VIEW_GENERAL.GROUPS.SENSOR_RANGE">
          <button
            type="button"
            class="row"
            aria-haspopup="dialog"
            [disabled]="!access.granted()"
            (click)="editSensorGraphRange()"
          >
            <span class="name">{{ 'MEDRIX_TOUCH.VIEW_GENERAL.SENSOR_RANGE' | translate }}</span>
            <ion-icon name="chevron-forward" aria-hidden="true" />
          </button>
        </app-row-group>
      }

      <app-row-group heading="MEDRIX_TOUCH.VIEW_GENERAL.GROUPS.PROPERTIES">
        <app-value-row label="MEDRIX_TOUCH.VIEW_GENERAL.SERIALNUMBER" [value]="pad().Serialnumber" />
      </app-row-group>
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class QuarvControlPadGeneral {
  private readonly modals = inject(Modals);
  protected readonly access = inject(WriteAccess);
  protected readonly editor = inject(ControlPadTabsProvider);
  protected readonly form = this.editor.general;
  protected readonly pad = this.editor.copy;

  protected async editSensorGraphRange(): Promise<void> {
    const SensorRanges = await this.modals.open(MedrixTouchSensorRangeModal, { data: this.pad().SensorRanges });
    if (SensorRanges) this.editor.editFields({ SensorRanges });
  }
}
