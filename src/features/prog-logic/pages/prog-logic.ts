import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { gitMergeOutline } from 'ionicons/icons';
import { ListContent } from '@app/feature/list-content';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { readBeside } from '@app/feature/read-beside';
import { RecordList } from '@app/feature/record-list';
import type { SwitchFunction } from '@app/feature/switch-functions';
import { DEVICE } from '@app/services/current-device';
import { ListRow } from '@app/widgets/list-row';
import { PageHeader } from '@app/widgets/page-header';
import { getSwitchFunctions } from '@features/switches/switch.provider';
import { sentenceOf } from '../logic-functions';
import { ProgLogicDetailsPage } from '../pages';
import { progLogicOf } from '../prog-logic.provider';

addIcons({ gitMergeOutline });

/** The logic functions of a controller, each told in a sentence. */
@Component({
  selector: 'app-prog-logic',
  imports: [ListContent, ListPagesBar, ListRow, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'PROG_LOGIC.TITLE' | translate">
      <app-list-pages [of]="list" />
    </ion-header>
    <app-list-content icon="git-merge-outline" none="PROG_LOGIC.NONE_INSTALLED" [of]="list">
      @for (logic of list.records(); track logic.resourceIndex) {
        <app-list-row
          [heading]="('PROG_LOGIC.PROG_LOGIC' | translate) + ' ' + (logic.resourceIndex + 1)"
          (click)="list.open(logic)"
        >
          <p>
            @if (switchFunctions(); as switchFunctions) {
              @for (word of sentenceOf(logic, switchFunctions); track $index) {
                <span [class.operator]="word.isOperator">{{ word.text | translate }}</span>&ngsp;
              }
            }
          </p>
        </app-list-row>
      }
    </app-list-content>
  `,
  styles: `
    app-list-row p {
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
  protected readonly list = new RecordList(progLogicOf, { details: ProgLogicDetailsPage, pageSize: 8 });
  /** What the inputs can follow. */
  protected readonly switchFunctions = readBeside<readonly SwitchFunction[] | undefined>(
    getSwitchFunctions(this.device),
    undefined,
  );
  protected readonly sentenceOf = sentenceOf;
}
