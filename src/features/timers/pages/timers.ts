import { Component, inject, signal } from '@angular/core';
import { IonContent, IonItem, IonLabel } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, from, mergeMap } from 'rxjs';
import { paged } from '@app/feature/paging';
import { RecordList } from '@app/feature/record-list';
import { Navigation } from '@app/navigation/navigation';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { TimerTabsPage } from '../pages';
import type { TimerPara } from '../timer-model';
import { getInstalledTimers, timerProvider } from '../timer-providers';

const PAGE_SIZE = 8;

/** The timers of a controller or a dosing pump, with the names that people gave them. */
@Component({
  selector: 'app-timers',
  imports: [IonContent, IonItem, IonLabel, PageHeader, SegmentBar, TranslatePipe],
  template: `
    <ion-header [heading]="'TIMERS.TITLE' | translate">
      @if (segments.length > 1) {
        <app-segment-bar [segments]="segments" [chosen]="limit()" (chosenChange)="changeLimit($event)" />
      }
    </ion-header>
    <ion-content>
      <div class="page">
        <div class="group">
          @for (timer of list.records(); track timer.resourceIndex) {
            <div>
              <ion-item button detail (click)="goToTimerTabsPage(timer.resourceIndex)">
                <ion-label>
                  <h2>{{ 'TIMERS.TIMER' | translate }} {{ timer.resourceIndex + 1 }}</h2>
                  <p>{{ timer.description }}&nbsp;</p>
                </ion-label>
              </ion-item>
            </div>
          }
        </div>
      </div>
    </ion-content>
  `,
})
export class TimersPage {
  private readonly device = inject(CURRENT_DEVICE).get();
  private readonly navigation = inject(Navigation);
  private readonly timers = this.device ? getInstalledTimers(this.device) : [];

  protected readonly segments = paged(this.timers.length, PAGE_SIZE);
  /** The first timer of the page shown. */
  protected readonly limit = signal('0');

  protected readonly list = new RecordList<TimerPara>({
    read: () => {
      const first = Number(this.limit());
      return from(this.timers.slice(first, first + PAGE_SIZE)).pipe(
        mergeMap((index) => timerProvider(this.device)?.getParasViewConnector(index, true) ?? EMPTY),
      );
    },
    live: () => EMPTY,
  });

  constructor() {
    this.list.ReadPage();
  }

  protected changeLimit(first: string): void {
    this.limit.set(first);
    this.list.ReadPage();
  }

  protected goToTimerTabsPage(timerIndex: number): void {
    void this.navigation.push(TimerTabsPage, { timerIndex, callback: (_, timer) => this.list.place(timer) });
  }
}
