import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { of } from 'rxjs';
import { RecordList } from '@app/feature/record-list';
import { Navigation } from '@app/navigation/navigation';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { TimerTabsPage } from '../pages';
import { getInstalledTimers, timerProvider } from '../timer.provider';

/** The timers of a controller or a dosing pump, with the names that people gave them. */
@Component({
  selector: 'app-timers',
  imports: [IonContent, IonIcon, IonItem, IonLabel, PageHeader, SegmentBar, TranslatePipe],
  template: `
    <ion-header [heading]="'TIMERS.TITLE' | translate">
      @if (list.segments().length > 1) {
        <app-segment-bar [segments]="list.segments()" [chosen]="list.page()" (chosenChange)="list.turnTo($event)" />
      }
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
                <ion-item button detail (click)="goToTimerTabsPage(timer.resourceIndex)">
                  <ion-label>
                    <h2>{{ 'TIMERS.TIMER' | translate }} {{ timer.resourceIndex + 1 }}</h2>
                    @if (timer.description) {
                      <p>{{ timer.description }}</p>
                    }
                  </ion-label>
                </ion-item>
              </div>
            }
          </div>
        </div>
      }
    </ion-content>
  `,
  styles: 'ion-item { --min-height: 4rem; }',
})
export class TimersPage {
  private readonly device = inject(CURRENT_DEVICE).get();
  private readonly navigation = inject(Navigation);

  protected readonly list = new RecordList({
    pageSize: 8,
    installed: () => of(this.device ? getInstalledTimers(this.device) : []),
    read: (index) => timerProvider(this.device)!.getParasViewConnector(index, true),
  });

  constructor() {
    this.list.ReadPage();
  }

  protected goToTimerTabsPage(timerIndex: number): void {
    void this.navigation.push(TimerTabsPage, { timerIndex, callback: (_, timer) => this.list.place(timer) });
  }
}
