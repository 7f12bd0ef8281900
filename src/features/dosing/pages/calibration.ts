import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { WritePermissionRequired } from '@app/forms';
import { DosageTabsProvider } from '../dosage-tabs.provider';
import { setCalibration } from '../dosing-actions';

/** Lets a pump run for the minute in which people measure its flow. */
@Component({
  selector: 'app-calibration',
  imports: [IonButton, TranslatePipe, WritePermissionRequired],
  template: `
    <ion-button
      expand="full"
      fill="clear"
      writePermissionRequired
      [disabled]="!pump().isCalibrating && !tabs.mayCalibrate()"
      (click)="calibratePump(!pump().isCalibrating)"
    >
      {{
        'DOSAGE.VIEW_SETTINGS.' + (pump().isCalibrating ? 'BUTTON_STOP_CALIBRATION' : 'BUTTON_CALIBRATE') | translate
      }}
    </ion-button>
  `,
  styles: 'ion-button { margin: 0; }',
})
export class Calibration {
  protected readonly tabs = inject(DosageTabsProvider);
  private readonly tasks = inject(DeviceTasks);
  protected readonly pump = this.tabs.copy;

  protected calibratePump(on: boolean): void {
    const question = on ? 'DOSAGE.VIEW_SETTINGS.CONFIRM_CALIBRATION.MESSAGE' : undefined;
    setCalibration(this.tabs.device, this.pump().resourceIndex, on)
      .pipe(this.tasks.acting({ question }, () => this.pump().isCalibrating === on))
      .subscribe(() => on && this.tabs.wantFullFlow());
  }
}
