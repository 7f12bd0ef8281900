import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import type { Resource } from '@app/feature/bound-rows';
import { AddRow, EntryRow, WritePermissionRequired } from '@app/forms';

/** The notifications of a kind, each with a test, and the way to another one. */
@Component({
  selector: 'app-notification-rows',
  imports: [AddRow, EntryRow, IonButton, TranslatePipe, WritePermissionRequired],
  template: `
    <div class="group">
      @for (one of notifications(); track one.resourceIndex) {
        <app-entry-row [name]="textOf(one, title())" [details]="textOf(one, recipient())" (edit)="edit.emit(one)">
          @if (test(); as text) {
            <ion-button
              fill="clear"
              writePermissionRequired
              [disabled]="changed()"
              [attr.aria-label]="(text | translate) + ': ' + (textOf(one, title()) || textOf(one, recipient()))"
              (click)="tested.emit(one)"
            >
              {{ text | translate }}
            </ion-button>
          }
        </app-entry-row>
      }
      @if (test() && changed() && notifications().length) {
        <p>{{ 'EMAIL_NOTIFICATION.TEST_LATER' | translate }}</p>
      }
      @if (hint(); as text) {
        <p>{{ text | translate }}</p>
      }
      <app-add-row data-tour="notification-add" [disabled]="!free()" (add)="edit.emit(free()!)" />
    </div>
  `,
})
export class NotificationRows<N extends Resource> {
  readonly notifications = input.required<readonly N[]>();
  /** The fields that tell what one is about, and who gets it. */
  readonly title = input.required<keyof N>();
  readonly recipient = input.required<keyof N>();
  /** The place of a new one; without it none can be added. */
  readonly free = input<N>();
  /** The text of the button that sends one; nothing where the device can't. */
  readonly test = input<string>();
  /** There are unsaved changes: the device would send what it has stored. */
  readonly changed = input(false);
  /** What is to be said of the list. */
  readonly hint = input('');
  /** Also a new one. */
  readonly edit = output<N>();
  readonly tested = output<N>();

  protected textOf(one: N, field: keyof N): string {
    return String(one[field] ?? '');
  }
}
