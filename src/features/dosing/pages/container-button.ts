import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { WritePermissionRequired } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { containerUnit } from '../container-unit';
import { DosageTabsProvider } from '../dosage-tabs.provider';
import { dosingPumpsOf } from '../dosing-pump.provider';

const TEXTS = 'DOSAGE.VIEW_SETTINGS';

/** Tells the pump that people have refilled its container, or emptied one that it fills. */
@Component({
  selector: 'app-container-button',
  imports: [IonButton, TranslatePipe, WritePermissionRequired],
  template: `
    <ion-button
      expand="full"
      fill="clear"
      writePermissionRequired
      [disabled]="pump().fillLevelMonitoringDisabled"
      (click)="pump().FillLevelCountDown ? refillContainer() : emptyContainer()"
    >
      {{ title() | translate }}
    </ion-button>
  `,
  styles: 'ion-button { margin: 0; }',
})
export class ContainerButton {
  private readonly tabs = inject(DosageTabsProvider);
  private readonly tasks = inject(DeviceTasks);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);
  protected readonly pump = this.tabs.copy;
  protected readonly title = computed(
    () => `${TEXTS}.${this.pump().FillLevelCountDown ? 'BUTTON_REFILL' : 'BUTTON_EMPTY'}`,
  );

  protected async refillContainer(): Promise<void> {
    const { text, factor = 1 } = containerUnit(this.pump());
    const full = (this.pump().capacity ?? 0) * factor;
    const level = await this.alerts.askNumber({
      header: this.translate.instant(this.title()),
      message: this.translate
        .instant(`${TEXTS}.PROMPT_REFILL_CONTAINER.MESSAGE`)
        .replace('mL', this.translate.instant(text)),
      apply: this.translate.instant(`${TEXTS}.PROMPT_REFILL_CONTAINER.BUTTON_DONE`),
      value: full,
      min: 0,
      max: full,
    });
    if (level !== undefined) this.setFillLevel(Math.round(level / factor));
  }

  protected async emptyContainer(): Promise<void> {
    const header = this.translate.instant(this.title());
    const message = this.translate.instant(`${TEXTS}.EMPTY_CONTAINER_MESSAGE`);
    const { role } = await this.alerts.question({ header, message }).answer;
    if (role === 'yes') this.setFillLevel(0);
  }

  /** The page follows the level by itself. */
  private setFillLevel(fillLevel: number): void {
    const isSeen = () => this.pump().fillLevel === fillLevel;
    dosingPumpsOf(this.tabs.device)
      .write(this.tabs.stored, { fillLevel })
      .pipe(this.tasks.acting({ loading: `${TEXTS}.LOADING_APPLY_FILLLEVEL` }, isSeen))
      .subscribe();
  }
}
