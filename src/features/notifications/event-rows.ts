import { Component, input } from '@angular/core';
import { type FieldTree, schema } from '@angular/forms/signals';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { NumberRow, RowGroup, wholeNumber, within } from '@app/forms';
import { EVENT_KINDS, type EventKind, type EventSource, type NotificationsPagePara } from './push-event-model';

const REPEAT_TIMES = { min: 5, max: 60 };

export const pushEventRules = schema<NotificationsPagePara>((events) => {
  within(events.repeatTime, () => REPEAT_TIMES);
  wholeNumber(events.repeatTime);
});

/** For each source of events a switch for each message about them. Where letters are large, each has a line of its own. */
@Component({
  selector: 'app-event-rows',
  imports: [IonToggle, NumberRow, RowGroup, TranslatePipe],
  template: `
    <app-row-group>
      <div class="event heads" aria-hidden="true">
        <span>{{ 'NOTIFICATIONS.EVENT.SOURCE' | translate }}</span>
        @for (kind of kinds; track kind) {
          <span>{{ 'NOTIFICATIONS.EVENT.' + kind | translate }}</span>
        }
      </div>
      @for (source of sources(); track source.bit) {
        @let name = 'NOTIFICATIONS.EVENT.SOURCES.' + source.text | translate;
        <div class="event" role="group" [attr.aria-label]="name">
          <span class="name">{{ name }}</span>
          @for (kind of kinds; track kind) {
            @let state = stateOf(source, kind);
            <ion-toggle
              justify="space-between"
              [checked]="state.value() === true"
              [disabled]="state.disabled()"
              (ionChange)="state.controlValue.set($event.detail.checked)"
            >
              <span>{{ 'NOTIFICATIONS.EVENT.' + kind | translate }}</span>
            </ion-toggle>
          }
        </div>
      }
    </app-row-group>
    <app-row-group class="repeat">
      <app-number-row label="NOTIFICATIONS.REPEAT_TIME" [field]="form().repeatTime" />
    </app-row-group>
  `,
  styleUrl: './event-rows.css',
})
export class EventRows {
  readonly form = input.required<FieldTree<NotificationsPagePara>>();
  readonly sources = input.required<readonly EventSource[]>();
  protected readonly kinds = EVENT_KINDS;

  protected stateOf({ source }: EventSource, kind: EventKind) {
    return this.form()[`${source}_${kind}`]();
  }
}
