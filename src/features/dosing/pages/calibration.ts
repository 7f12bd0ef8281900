import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { toObservable } from '@angular/core/rxjs-interop';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { filter, pairwise } from 'rxjs';
import { DeviceTasks } from '@app/feature/device-tasks';
import { WritePermissionRequired } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { DosageTabsProvider } from '../dosage-tabs.provider';
import { inTenths, setCalibration } from '../dosing-actions';

/** Lets a pump run for the minute in which people measure its flow, and then asks for what they have measured. */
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
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);
  protected readonly pump = this.tabs.copy;
  private isCancelled = false;

  constructor() {
    toObservable(computed(() => this.pump().isCalibrating))
      .pipe(
        pairwise(),
        // Of a silent device nobody knows whether it has ended.
        filter(([before]) => before && !this.isCancelled && !!this.tabs.device.socket.deviceStatus$.value),
      )
      .subscribe(() => void this.askFlow());
  }

  /** The pump ran for a minute: what is in the cup is its flow. */
  private async askFlow(): Promise<void> {
    const { flowrateMin: min, flowrateMax: max } = this.tabs.limits;
    const [header, message] = ['BUTTON_CALIBRATE', 'PROMPT_CALIBRATED'].map((text): string =>
      this.translate.instant(`DOSAGE.VIEW_SETTINGS.${text}`),
    );
    const measured = await this.alerts.askNumber({ header: header!, message: message!, min, max });
    if (measured === undefined) return;
    const flowrate = inTenths(measured);
    this.tabs.editFields({ flowrate, flowrateAdjusted: flowrate });
  }

  protected calibratePump(on: boolean): void {
    this.isCancelled = !on;
    const question = on ? 'DOSAGE.VIEW_SETTINGS.CONFIRM_CALIBRATION.MESSAGE' : undefined;
    setCalibration(this.tabs.device, this.pump().resourceIndex, on)
      .pipe(this.tasks.acting({ question, stops: !on }, () => this.pump().isCalibrating === on))
      .subscribe(() => on && this.tabs.wantFullFlow());
  }
}
