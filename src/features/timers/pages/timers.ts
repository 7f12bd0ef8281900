import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ListContent } from '@app/feature/list-content';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { RecordList } from '@app/feature/record-list';
import { ListRow } from '@app/widgets/list-row';
import { PageHeader } from '@app/widgets/page-header';
import { TimerTabsPage } from '../pages';
import { timersOf } from '../timer.provider';

/** The timers of a controller or a dosing pump, with the names that people gave them. */
@Component({
  selector: 'app-timers',
  imports: [ListContent, ListPagesBar, ListRow, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'TIMERS.TITLE' | translate">
      <app-list-pages [of]="list" />
    </ion-header>
    <app-list-content icon="time-outline" none="TIMERS.NONE_INSTALLED" [of]="list">
      @for (timer of list.records(); track timer.resourceIndex) {
        <app-list-row
          [heading]="('TIMERS.TIMER' | translate) + ' ' + (timer.resourceIndex + 1)"
          [description]="timer.description"
          (click)="list.open(timer)"
        />
      }
    </app-list-content>
  `,
})
export class TimersPage {
  protected readonly list = new RecordList(timersOf, { details: TimerTabsPage, pageSize: 8 });
}
