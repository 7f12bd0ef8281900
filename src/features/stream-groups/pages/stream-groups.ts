import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { StreamGroupSettingsPage, StreamGroupTabsPage } from '../pages';
import { hasIntervals } from '../stream-group-codes';
import { namesOfStreamGroups } from '../stream-group.provider';

/** The stream groups of a controller, with the names that people gave them. */
@Component({
  selector: 'app-stream-groups',
  imports: [IonContent, IonIcon, IonItem, IonLabel, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'STREAM_GROUPS.TITLE' | translate" />
    <ion-content>
      @if (list.isEmpty()) {
        <div class="nothing">
          <ion-icon name="water" aria-hidden="true" />
          {{ 'STREAM_GROUPS.NONE_INSTALLED' | translate }}
        </div>
      } @else {
        <div class="page">
          <div class="group">
            @for (group of list.records(); track group.resourceIndex) {
              <div>
                <ion-item button detail (click)="list.open(group)">
                  <ion-label>
                    <h2>{{ 'STREAM_GROUPS.STREAM_GROUP' | translate }} {{ group.resourceIndex + 1 }}</h2>
                    @if (group.description) {
                      <p>{{ group.description }}</p>
                    }
                  </ion-label>
                </ion-item>
              </div>
            }
            @for (place of list.awaited(); track place.resourceIndex) {
              <div class="place"></div>
            }
          </div>
        </div>
      }
    </ion-content>
  `,
  styles: 'ion-item { --min-height: 4rem; }',
})
export class StreamGroupsPage {
  private readonly device = inject(DEVICE);
  protected readonly list = new RecordList(namesOfStreamGroups(this.device), {
    details: hasIntervals(this.device) ? StreamGroupTabsPage : StreamGroupSettingsPage,
  });
}
