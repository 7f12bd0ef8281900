/*
 * Lists the maintenances of a device and opens the page of the one that is clicked. The RecordList
 * supplies the records and does the opening, while the surrounding content gets the text for an
 * empty list.
 */
import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ListContent } from '@app/feature/list-content';
import { RecordList } from '@app/feature/record-list';
import { ListRow } from '@app/widgets/list-row';
import { PageHeader } from '@app/widgets/page-header';
import { maintenancesOf } from '../maintenance.provider';
import { MaintenancePage } from '../pages';

/** The maintenances of a device, with the names that people gave them. */
@Component({
  selector: 'app-maintenances',
  imports: [ListContent, ListRow, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'MAINTENANCE.TITLE' | translate" />
    <app-list-content none="MAINTENANCE.NONE_INSTALLED" [of]="list">
      @for (maintenance of list.records(); track maintenance.resourceIndex) {
        <app-list-row
          [heading]="('MAINTENANCE.TITLE' | translate) + ' ' + (maintenance.resourceIndex + 1)"
          [description]="maintenance.description"
          (click)="list.open(maintenance)"
        />
      }
    </app-list-content>
  `,
})
export class MaintenancesPage {
  /**
   * Joins the source of the records with the page for their details. Rows are tracked by
   * `resourceIndex`, which counts from 0, and are numbered from 1.
   */
  protected readonly list = new RecordList(maintenancesOf, { details: MaintenancePage });
}
