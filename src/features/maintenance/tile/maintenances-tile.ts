/*
 * Draws a button for each maintenance, and describes for the tile where the records come from and
 * how each one is listed. A maintenance without a description is called by its number, counted
 * from 1.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Tile } from '@app/feature/tile-kind';
import { MaintenanceButton } from '../maintenance-button';
import type { MaintenancePara } from '../maintenance-model';
import { maintenancesOf } from '../maintenance.provider';

/** The maintenances, each a button. */
@Component({
  selector: 'app-maintenances-tile',
  imports: [MaintenanceButton, TranslatePipe],
  template: `
    @for (maintenance of records(); track maintenance.resourceIndex) {
      <app-maintenance-button
        [maintenance]="maintenance"
        [name]="maintenance.description || ('MAINTENANCE.TITLE' | translate) + ' ' + (maintenance.resourceIndex + 1)"
      />
    }
  `,
  host: { class: 'tile-buttons' },
})
export class MaintenancesTile {
  readonly records = input<readonly MaintenancePara[]>([]);
}

export const maintenancesTile: Tile<MaintenancePara> = {
  view: MaintenancesTile,
  source: {
    group: 2,
    resources: maintenancesOf,
    noun: 'MAINTENANCE.TITLE',
    // A duration that is missing or 0 makes the maintenance invisible here.
    item: ({ description, duration }) => ({ subName: description, visible: !!duration }),
  },
};
