import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ListContent } from '@app/feature/list-content';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { RecordList } from '@app/feature/record-list';
import { ListRow } from '@app/widgets/list-row';
import { PageHeader } from '@app/widgets/page-header';
import { VariableIlluminationDetailsPage } from '../pages';
import { variableIlluminationsOf } from '../variable-illumination';

/** The variable illuminations of a controller. */
@Component({
  selector: 'app-variable-illumination',
  imports: [ListContent, ListPagesBar, ListRow, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'VARIABLE_ILLUMINATION.TITLE' | translate">
      <app-list-pages [of]="list" />
    </ion-header>
    <app-list-content icon="calendar-outline" none="VARIABLE_ILLUMINATION.NONE_INSTALLED" [of]="list">
      @for (illumination of list.records(); track illumination.resourceIndex) {
        <app-list-row
          [heading]="
            ('VARIABLE_ILLUMINATION.VARIABLE_ILLUMINATION' | translate) + ' ' + (illumination.resourceIndex + 1)
          "
          (click)="list.open(illumination)"
        />
      }
    </app-list-content>
  `,
})
export class VariableIlluminationPage {
  protected readonly list = new RecordList(variableIlluminationsOf, {
    details: VariableIlluminationDetailsPage,
    pageSize: 8,
  });
}
