import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { TimerTabsPage } from '../pages';
import { timersOf } from '../timer.provider';

/** The timers of a controller or a dosing pump, with the names that people gave them. */
@Component({
  selector: 'app-timers',
  imports: [IonContent, IonIcon, IonItem, IonLabel, ListPagesBar, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'TIMERS.TITLE' | translate">
      <app-list-pages [of]="list" />
    </ion-header>
    <ion-content>
      @if (list.isEmpty()) {
        <div class="nothing">
          <ion-icon name="time-outline" aria-hidden="true" />
          {{ 'TIMERS.NONE_INSTALLED' | translate }}
        </div>
      } @else {
        <div class="page">
          <div class="group">
            @for (timer of list.records(); track timer.resourceIndex) {
              <div>
                <ion-item button detail (click)="list.open(timer)">
                  <ion-label>
                    <h2>{{ 'TIMERS.TIMER' | translate }} {{ timer.resourceIndex + 1 }}</h2>
                    @if (timer.description) {
                      <p>{{ timer.description }}</p>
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
export class TimersPage {
  protected readonly list = new RecordList(timersOf(inject(DEVICE)), { details: TimerTabsPage, pageSize: 8 });
}
