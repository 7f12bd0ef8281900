import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { WriteAccess } from './write-access';

/** The body of a settings screen: its groups of rows, and the Save button in the footer, beside those marked `footer`. */
@Component({
  selector: 'app-settings-form',
  imports: [IonButton, IonContent, IonFooter, IonToolbar, TranslatePipe],
  template: `
    <ion-content>
      @if (known()) {
        <form class="page" novalidate (submit)="submit($event)">
          <ng-content />
          <input type="submit" hidden />
        </form>
      }
    </ion-content>
    @if (editable()) {
      <ion-footer>
        <ion-toolbar>
          @if (!access.granted()) {
            <p class="hint">{{ 'SHARED.READ_ONLY' | translate }}</p>
          }
          <div class="buttons">
            <ng-content select="[footer]" />
            <ion-button data-tour="save" expand="block" [disabled]="!savable()" (click)="submit($event)">
              {{ 'SHARED.BUTTONS.SAVE' | translate }}
            </ion-button>
          </div>
        </ion-toolbar>
      </ion-footer>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    .hint {
      margin: var(--app-gap) 0;
      color: var(--app-soft);
      font-size: var(--app-text-m);
      text-align: center;
    }
  `,
})
export class SettingsForm {
  readonly savable = input.required<boolean>();
  /** Until the device has told its settings, their rows would show what isn't true. */
  readonly known = input(true);
  /** Some devices only tell what others let people set: then there is nothing to save. */
  readonly editable = input(true);
  readonly save = output();
  protected readonly access = inject(WriteAccess);

  /** Also reached by the keyboard's submit key in any row. */
  protected submit(event: Event): void {
    event.preventDefault();
    if (this.savable()) this.save.emit();
  }
}
