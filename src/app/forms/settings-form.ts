import { Component, input, output } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';

/** The body of a settings screen: its rows, and the Save button in the footer. */
@Component({
  selector: 'app-settings-form',
  imports: [IonButton, IonContent, IonFooter, IonList, TranslatePipe],
  template: `
    <ion-content>
      <form novalidate (submit)="submit($event)">
        <ion-list><ng-content /></ion-list>
        <input type="submit" hidden />
      </form>
    </ion-content>
    <ion-footer>
      <ion-button expand="block" [disabled]="!savable()" (click)="submit($event)">
        {{ 'SHARED.BUTTONS.SAVE' | translate }}
      </ion-button>
    </ion-footer>
  `,
  styles: ':host { display: contents; }',
})
export class SettingsForm {
  readonly savable = input.required<boolean>();
  readonly save = output();

  /** Also reached by the keyboard's submit key in any row. */
  protected submit(event: Event): void {
    event.preventDefault();
    if (this.savable()) this.save.emit();
  }
}
