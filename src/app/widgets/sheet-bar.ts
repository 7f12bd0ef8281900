import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';

/** What stands above the content of a sheet: its title, the way out without a result, and the button that ends it. */
@Component({
  selector: 'app-sheet-bar',
  imports: [IonButton, IonButtons, IonIcon, IonTitle, IonToolbar, TranslatePipe],
  template: `
    <ion-toolbar>
      <ion-buttons slot="start">
        <ion-button [attr.aria-label]="'SHARED.BUTTONS.CANCEL' | translate" (click)="modals.leave()">
          <ion-icon slot="icon-only" name="close" aria-hidden="true" />
        </ion-button>
      </ion-buttons>
      <ion-title
        ><h1>{{ heading() }}</h1></ion-title
      >
      <ion-buttons slot="end">
        <ion-button (click)="done.emit()">{{ action() | translate }}</ion-button>
      </ion-buttons>
    </ion-toolbar>
  `,
  styles: ':host { display: contents; }',
})
export class SheetBar {
  readonly heading = input.required<string>();
  /** The text of the button that ends the sheet. */
  readonly action = input.required<string>();
  readonly done = output();

  protected readonly modals = inject(Modals);
}
