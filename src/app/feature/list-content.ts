import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import type { Resource } from './bound-rows';
import type { RecordList } from './record-list';

/** The body of a list page: the rows or cards that stand in it, the places of those to come, or that there are none. */
@Component({
  selector: 'app-list-content',
  imports: [IonContent, IonIcon, NgTemplateOutlet, TranslatePipe],
  template: `
    <ion-content>
      @if (of().isEmpty()) {
        <div class="nothing">
          @if (icon()) {
            <ion-icon aria-hidden="true" [name]="icon()" />
          }
          {{ none() | translate }}
        </div>
      } @else if (cards()) {
        <div class="page cards"><ng-container [ngTemplateOutlet]="rows" /></div>
      } @else {
        <div class="page">
          <div class="group"><ng-container [ngTemplateOutlet]="rows" /></div>
        </div>
      }
      <ng-template #rows>
        <ng-content />
        @for (place of of().awaited(); track place.resourceIndex) {
          <div class="place"></div>
        }
      </ng-template>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class ListContent<R extends Resource> {
  readonly of = input.required<Pick<RecordList<R>, 'isEmpty' | 'awaited'>>();
  /** Says that the device has none, below the sign of what it could have. */
  readonly none = input.required<string>();
  readonly icon = input<string>();
  readonly cards = input(false, { transform: booleanAttribute });
}
