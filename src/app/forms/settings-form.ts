import { Component, input, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Entered } from '@app/widgets/entered';
import { SaveFooter } from './save-footer';

/** The body of a settings screen: its groups of rows, and the Save button in the footer, beside those marked `footer`. */
@Component({
  selector: 'app-settings-form',
  imports: [Entered, IonContent, SaveFooter],
  template: `
    <ion-content>
      @if (known()) {
        <form class="page" (entered)="savable() && save.emit()">
          <ng-content />
          <input type="submit" hidden />
        </form>
      }
    </ion-content>
    @if (editable()) {
      <app-save-footer [savable]="savable()" [saveFirst]="saveFirst()" (save)="save.emit()">
        <ng-content select="[footer]" />
      </app-save-footer>
    }
  `,
  styles: ':host { display: contents; }',
})
export class SettingsForm {
  readonly savable = input.required<boolean>();
  /** Until the device has told its settings, their rows would show what isn't true. */
  readonly known = input(true);
  /** The page has buttons that start something with its settings, and these hold unsaved edits: then the buttons wait. */
  readonly saveFirst = input(false);
  /** Some devices only tell what others let people set: then there is nothing to save. */
  readonly editable = input(true);
  readonly save = output();
}
