import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import type { Resource } from '@app/feature/bound-rows';
import { AddRow, WritePermissionRequired } from '@app/forms';

/** The notifications of a kind, each with a test, and the way to another one. */
@Component({
  selector: 'app-notification-rows',
  imports: [AddRow, IonButton, IonIcon, TranslatePipe, WritePermissionRequired],
  template: `
    <div class="group">
      @for (one of notifications(); track one.resourceIndex) {
        <div class="notification">
          <button type="button" class="row" writePermissionRequired (click)="edit.emit(one)">
            <span class="name">
              <strong>{{ one[title()] }}</strong>
              <span>{{ one[recipient()] }}</span>
            </span>
          </button>
          @if (test(); as text) {
            <ion-button
              fill="clear"
              writePermissionRequired
              [disabled]="changed()"
              [attr.aria-label]="(text | translate) + ': ' + (one[title()] || one[recipient()])"
              (click)="tested.emit(one)"
            >
              {{ text | translate }}
            </ion-button>
          }
          <ion-icon name="chevron-forward" aria-hidden="true" />
        </div>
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
  styleUrl: './notification-rows.css',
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
}
