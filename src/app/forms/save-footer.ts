import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { Visit } from '@app/navigation/navigation';
import { WriteAccess } from './write-access';

/** The footer of a page that is saved: its Save button, beside the buttons that stand in it. */
@Component({
  selector: 'app-save-footer',
  imports: [IonButton, IonFooter, IonToolbar, TranslatePipe],
  template: `
    <ion-footer>
      <ion-toolbar>
        @if (!access.granted()) {
          <p class="hint">{{ 'SHARED.READ_ONLY' | translate }}</p>
        } @else if (!savable() && isUnsaved()) {
          <p class="hint">{{ 'SHARED.CHECK_FIRST' | translate }}</p>
        } @else if (saveFirst()) {
          <p class="hint">{{ 'SHARED.SAVE_FIRST' | translate }}</p>
        }
        <div class="buttons">
          <ng-content />
          <ion-button data-tour="save" expand="block" [disabled]="!savable()" (click)="save.emit()">
            {{ 'SHARED.BUTTONS.SAVE' | translate }}
          </ion-button>
        </div>
      </ion-toolbar>
    </ion-footer>
  `,
  styles: `
    :host {
      display: contents;
    }
    /* Until there is something to save it is a quiet word. */
    ion-button.button-disabled {
      font-weight: 400;
      opacity: 1;
    }
    ion-button.button-disabled::part(native) {
      background: none;
      color: var(--app-soft);
    }
    .hint {
      margin: var(--app-gap) 0;
      color: var(--app-soft);
      font-size: var(--app-text-m);
      text-align: center;
    }
  `,
})
export class SaveFooter {
  readonly savable = input.required<boolean>();
  /** Something on the page can't be started before. */
  readonly saveFirst = input(false);
  readonly save = output();
  protected readonly access = inject(WriteAccess);
  private readonly visit = inject(Visit, { optional: true });

  /** Without a word, what can't be saved would look as if it were. */
  protected isUnsaved(): boolean {
    return !!this.visit?.isUnsaved();
  }
}
