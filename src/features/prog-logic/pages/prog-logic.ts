import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { gitMergeOutline } from 'ionicons/icons';
import { DeviceTasks } from '@app/feature/device-tasks';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { getSwitchFunctions } from '@features/switches/switch.provider';
import { sentenceOf } from '../logic-functions';
import { ProgLogicDetailsPage } from '../pages';
import { progLogicOf } from '../prog-logic.provider';

addIcons({ gitMergeOutline });

/** The logic functions of a controller, each told in a sentence. */
@Component({
  selector: 'app-prog-logic',
  imports: [IonContent, IonIcon, IonItem, IonLabel, ListPagesBar, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'PROG_LOGIC.TITLE' | translate">
      <app-list-pages [of]="list" />
    </ion-header>
    <ion-content>
      @if (list.isEmpty()) {
        <div class="nothing">
          <ion-icon name="git-merge-outline" aria-hidden="true" />
          {{ 'PROG_LOGIC.NONE_INSTALLED' | translate }}
        </div>
      } @else if (switchFunctions(); as switchFunctions) {
        <div class="page">
          <div class="group">
            @for (logic of list.records(); track logic.resourceIndex) {
              <div>
                <ion-item button detail (click)="list.open(logic)">
                  <ion-label>
                    <h2>{{ 'PROG_LOGIC.PROG_LOGIC' | translate }} {{ logic.resourceIndex + 1 }}</h2>
                    <p>
                      @for (word of sentenceOf(logic, switchFunctions); track $index) {
                        <span [class.operator]="word.isOperator">{{ word.text | translate }}</span>&ngsp;
                      }
                    </p>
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
  styles: `
    ion-item {
      --min-height: 4rem;
    }
    .group ion-label p {
      color: var(--app-ink);
      font-size: var(--app-text-m);
    }
    .operator {
      color: var(--app-soft);
      font-size: var(--app-text-s);
      text-transform: uppercase;
    }
  `,
})
export class ProgLogicPage {
  private readonly device = inject(DEVICE);
  protected readonly list = new RecordList(progLogicOf(this.device), { details: ProgLogicDetailsPage, pageSize: 8 });
  /** What the inputs can follow. */
  protected readonly switchFunctions = toSignal(getSwitchFunctions(this.device).pipe(inject(DeviceTasks).reading()));
  protected readonly sentenceOf = sentenceOf;
}
