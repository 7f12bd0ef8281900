import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CountdownRow } from '@app/feature/countdown-row';
import { DEVICE } from '@app/services/current-device';
import type { MaintenancePara } from './maintenance-model';
import { runningMaintenancesOf } from './maintenance.provider';

/** Starts and stops a maintenance, and tells how long it still runs, or why nobody knows. */
@Component({
  selector: 'app-maintenance-button',
  imports: [CountdownRow, TranslatePipe],
  template: `
    <app-countdown-row
      [of]="running.countdowns"
      [index]="index()"
      [name]="name()"
      [minutes]="minutes()"
      [text]="notice() | translate"
      [stoppable]="!running.isPowercut(index())"
    />
  `,
  styles: ':host { display: grid; }',
})
export class MaintenanceButton {
  /** As the device has it: with unsaved edits its time would be wrong. */
  readonly maintenance = input.required<MaintenancePara>();
  readonly name = input<string>();

  protected readonly running = runningMaintenancesOf(inject(DEVICE));
  protected readonly index = computed(() => this.maintenance().resourceIndex);
  protected readonly notice = computed(() => {
    if (this.running.isPowercut(this.index())) return 'MAINTENANCE.POWERCUT_MONITORING.IS_POWERCUT';
    return this.running.awaitsHand(this.index()) ? 'MAINTENANCE.POWERCUT_MONITORING.MANUAL_DEACTIVATION' : '';
  });
  /** In its last minute the whole time would be wrong. */
  protected readonly minutes = computed(() => {
    const isEnding = this.running.countdowns.isActive(this.index()) && this.running.hasNoTime(this.index());
    return isEnding ? null : this.maintenance().duration || null;
  });
}
