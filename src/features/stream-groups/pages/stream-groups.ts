/*
 * Lists the stream groups of the current device with their descriptions and opens the one that is
 * tapped. The RecordList supplies the records and is told which page shows the details. Groups are
 * counted from 0 in the records and from 1 on the screen.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ListContent } from '@app/feature/list-content';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { ListRow } from '@app/widgets/list-row';
import { PageHeader } from '@app/widgets/page-header';
import { StreamGroupSettingsPage, StreamGroupTabsPage } from '../pages';
import { hasIntervals } from '../stream-group-codes';
import { namesOfStreamGroups } from '../stream-group.provider';

/** The stream groups of a controller, with the names that people gave them. */
@Component({
  selector: 'app-stream-groups',
  imports: [ListContent, ListRow, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'STREAM_GROUPS.TITLE' | translate" />
    <app-list-content none="STREAM_GROUPS.NONE_INSTALLED" icon="water" [of]="list">
      @for (group of list.records(); track group.resourceIndex) {
        <app-list-row
          [heading]="('STREAM_GROUPS.STREAM_GROUP' | translate) + ' ' + (group.resourceIndex + 1)"
          [description]="group.description"
          (click)="list.open(group)"
        />
      }
    </app-list-content>
  `,
})
export class StreamGroupsPage {
  /**
   * Has to be initialised before the list, which asks it for the kind of page.
   */
  private readonly device = inject(DEVICE);
  /**
   * The choice is made once, when the page is created: tabs for a device with intervals, a single
   * page for one without.
   */
  protected readonly list = new RecordList(namesOfStreamGroups, {
    details: hasIntervals(this.device) ? StreamGroupTabsPage : StreamGroupSettingsPage,
  });
}
