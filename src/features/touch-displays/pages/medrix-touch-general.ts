/*
 * Shows the general form of the touch display: sounds, stored measurements, brightness, sensor
 * ranges and properties. Most rows are bound to the form, while the measurement count and the
 * ranges are read from the editor's copy and changed through editFields. Such changes wait in the
 * copy until writePage runs. Serial number and firmware come from the display input and can't be
 * edited here.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { DisplayBrightnessRows } from '@app/feature/display-brightness-rows';
import { NumberRow, RowGroup, SettingsForm, ToggleRow, type Unit, ValueRow, WritePermissionRequired } from '@app/forms';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import { BRIGHTEST } from '../touch-display-codes';
import { MedrixTouchTabsProvider } from '../touch-display-tabs.provider';
import { SensorRangesRow } from './sensor-ranges-row';

/** Sounds, stored measurements, brightness and curves of the touch display. */
@Component({
  selector: 'app-medrix-touch-general',
  imports: [
    DisplayBrightnessRows,
    IonButton,
    NumberRow,
    RowGroup,
    SensorRangesRow,
    SettingsForm,
    ToggleRow,
    TranslatePipe,
    ValueRow,
    WritePermissionRequired,
  ],
  template: `
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-row-group heading="MEDRIX_TOUCH.VIEW_GENERAL.GROUPS.BEEPER">
        <app-toggle-row label="MEDRIX_TOUCH.VIEW_GENERAL.KEY_BEEP" [field]="form.KeyBeep" />
        <app-toggle-row label="MEDRIX_TOUCH.VIEW_GENERAL.ALARM_BEEP" [field]="form.Alarmbeep" />
      </app-row-group>

      <app-row-group heading="MEDRIX_TOUCH.VIEW_GENERAL.GROUPS.MEASUREMENT_STORAGE">
        <ion-button
          slot="end"
          fill="clear"
          color="danger"
          writePermissionRequired
          [disabled]="!copy().MeasDataCount"
          (click)="deleteMeasData()"
        >
          {{ 'SHARED.BUTTONS.DELETE' | translate }}
        </ion-button>
        <app-value-row label="MEDRIX_TOUCH.VIEW_GENERAL.MEASUREMENTS" [value]="copy().MeasDataCount" />
        @if (isDeleting()) {
          <div class="row note" role="status">{{ 'MEDRIX_TOUCH.VIEW_GENERAL.DELETED_WHEN_SAVED' | translate }}</div>
        }
        <app-number-row label="MEDRIX_TOUCH.VIEW_GENERAL.INTERVAL" unit="s" [field]="form.MeasInterval" />
      </app-row-group>

      <app-display-brightness-rows
        [unit]="percent"
        [day]="form.Bright"
        [night]="form.Dark"
        [from]="form.StartTime"
        [to]="form.EndTime"
      />

      <app-sensor-ranges-row [ranges]="copy().SensorRanges" (edited)="editor.editFields({ SensorRanges: $event })" />

      <app-row-group heading="MEDRIX_TOUCH.VIEW_GENERAL.GROUPS.PROPERTIES">
        <app-value-row label="MEDRIX_TOUCH.VIEW_GENERAL.SERIALNUMBER" [value]="display().Serialnumber ?? null" />
        <app-value-row
          label="MEDRIX_TOUCH.VIEW_GENERAL.FIRMWARE"
          [value]="display().Firmwareversion ?? null"
          [unit]="version"
        />
      </app-row-group>
    </app-settings-form>
  `,
  styles: `
    :host {
      display: contents;
    }
    .note {
      color: var(--app-soft);
      font-size: var(--app-text-s);
    }
  `,
})
export class MedrixTouchGeneral {
  /**
   * Required, so the page creates this component just when it has found a display.
   */
  readonly display = input.required<MXBDeviceInfo>();

  /**
   * The instance of the page, which the design tab shares.
   */
  protected readonly editor = inject(MedrixTouchTabsProvider);
  protected readonly form = this.editor.general;
  /**
   * The signal itself and not its value: the template calls it and so follows each edit before it
   * is saved.
   */
  protected readonly copy = this.editor.copy;
  /**
   * The display counts brightness in steps up to 63, so one step is 100 / 63, about 1.59 percent.
   * Step 63 gives 100.
   */
  protected readonly percent: Unit = { text: '%', factor: 100 / BRIGHTEST, down: true };
  /**
   * The firmware version is a whole number of hundredths: 105 is shown as 1.05.
   */
  protected readonly version: Unit = { text: '', factor: 1 / 100, decimals: 2 };
  /**
   * A count of 0 in the copy is not enough, since an empty display has that too. With 1200 stored
   * and 0 in the copy the note appears; with 0 or null stored it does not.
   */
  protected readonly isDeleting = computed(() => this.copy().MeasDataCount === 0 && !!this.editor.stored.MeasDataCount);

  protected deleteMeasData(): void {
    // Changes the copy and sends nothing yet. Writing the 0 on saving is what deletes the
    // measurements. The button is then disabled, as the count it looks at is 0.
    this.editor.editFields({ MeasDataCount: 0 });
  }
}
